import { action } from 'mobx';
import { intl } from '../../app/language/intl';
import { upperFirst } from '../../app/language/upperFirst';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { LABELS } from './phoneLabels';

/** Chooses what one of the user's phones is called. */
export class ChoosePhoneLabelScreenModel extends NavigatingScreenModel<'editedPhone'> {
  @observed accessor selectedLabel: string;
  @observed accessor currentlyEnteredCustomLabel = '';
  @observed accessor isCustomLabelInEditMode = false;

  readonly labels = LABELS(intl);

  constructor(navigation: ScreenNavigation<'editedPhone'>) {
    super(navigation);
    const label = navigation.params.editedPhone.label;
    // The service may have the app's own labels in capitals; the user's stay as they were typed.
    const usual = upperFirst(label.toLowerCase());
    this.selectedLabel = this.labels.includes(usual) ? usual : label;
  }

  protected override onShown(): void {
    this.select(this.selectedLabel);
  }

  get isCustomLabelSelected(): boolean {
    return !this.labels.includes(this.selectedLabel);
  }

  /** What was typed stays for the next time that the field opens. */
  onDefaultLabelSelected = action((label: string): void => {
    this.select(label);
    this.isCustomLabelInEditMode = false;
  });

  enableCustomLabelEditMode = (): void => {
    this.isCustomLabelInEditMode = true;
  };

  onCustomLabelChangeText = (text: string): void => {
    this.currentlyEnteredCustomLabel = text;
  };

  confirmCustomLabelEdit = action((): void => {
    this.select(this.currentlyEnteredCustomLabel);
    this.currentlyEnteredCustomLabel = '';
    this.isCustomLabelInEditMode = false;
  });

  /** The phone has it at once, so that every way back keeps it, a swipe too. It is the form's own copy. */
  @action
  private select(label: string): void {
    this.selectedLabel = label;
    this.navigation.params.editedPhone.label = label;
  }
}
