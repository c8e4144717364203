import { action } from 'mobx';
import { BackHandler, Platform } from 'react-native';
import { intl } from '../../app/language/intl';
import { upperFirst } from '../../app/language/upperFirst';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { LABELS } from './phoneLabels';

/** Chooses what one of the user's phones is called. The phone has its label once the screen is left. */
export class ChoosePhoneLabelScreenModel extends ScreenModel {
  @observed accessor selectedLabel: string;
  @observed accessor currentlyEnteredCustomLabel = '';
  @observed accessor isCustomLabelInEditMode = false;

  readonly labels = LABELS(intl);
  private readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
    const label = navigation.params.phone?.label ?? '';
    // The service may have the app's own labels in capitals; the user's stay as they were typed.
    const usual = upperFirst(label.toLowerCase());
    this.selectedLabel = this.labels.includes(usual) ? usual : label;
  }

  protected override onShown(): void {
    if (Platform.OS === 'android') {
      const backButton = BackHandler.addEventListener('hardwareBackPress', this.handleHardwareBackPress);
      this.untilGone(() => backButton.remove());
    }
  }

  get isCustomLabelSelected(): boolean {
    return !this.labels.includes(this.selectedLabel);
  }

  /** What was typed stays for the next time that the field opens. */
  onDefaultLabelSelected = action((label: string): void => {
    this.selectedLabel = label;
    this.isCustomLabelInEditMode = false;
  });

  enableCustomLabelEditMode = (): void => {
    this.isCustomLabelInEditMode = true;
  };

  onCustomLabelChangeText = (text: string): void => {
    this.currentlyEnteredCustomLabel = text;
  };

  confirmCustomLabelEdit = action((): void => {
    this.selectedLabel = this.currentlyEnteredCustomLabel;
    this.currentlyEnteredCustomLabel = '';
    this.isCustomLabelInEditMode = false;
  });

  onLabelSave = (): void => {
    const { phone } = this.navigation.params;
    if (phone) {
      phone.label = this.selectedLabel;
    }
    this.navigation.goBack();
  };

  handleHardwareBackPress = (): boolean => {
    this.onLabelSave();
    return true;
  };
}
