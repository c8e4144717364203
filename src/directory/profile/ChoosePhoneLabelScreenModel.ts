import { action } from 'mobx';
import { intl } from '../../app/language/intl';
import { upperFirst } from '../../app/language/upperFirst';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { LABELS } from './phoneLabels';

/** Selects the label of one of the user's phones. */
export class ChoosePhoneLabelScreenModel extends NavigatingScreenModel<'editedPhone'> {
  @observed accessor selectedLabel: string;
  @observed accessor currentlyEnteredCustomLabel = '';
  @observed accessor isCustomLabelInEditMode = false;

  readonly labels = LABELS(intl);

  constructor(navigation: ScreenNavigation<'editedPhone'>) {
    super(navigation);
    const label = navigation.params.editedPhone.label;
    // The service may return the default labels in capitals. The user's own keep their case.
    const usual = upperFirst(label.toLowerCase());
    this.selectedLabel = this.labels.includes(usual) ? usual : label;
  }

  protected override onShown(): void {
    this.select(this.selectedLabel);
  }

  get isCustomLabelSelected(): boolean {
    return !this.labels.includes(this.selectedLabel);
  }

  /** The typed custom label is kept for the next time that its field opens. */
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

  /**
   * The label is set at once, and so is kept whichever way the user goes back. The phone is a copy that belongs to the
   * profile's form.
   */
  @action
  private select(label: string): void {
    this.selectedLabel = label;
    this.navigation.params.editedPhone.label = label;
  }
}
