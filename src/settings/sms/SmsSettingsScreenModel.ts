/*
 * Keeps the two numbers as a draft beside the `choice` it was opened with. The presses change the
 * draft, and saving copies it into `choice` and goes back.
 */
import { runInAction } from 'mobx';
import { observed } from '../../app/state/model';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { PickerModel } from '../pickers/PickerModel';

/** From which number to which the next SMS of the conversation below goes. */
export class SmsSettingsScreenModel extends PickerModel<'smsSettings'> {
  @observed accessor senderNumber: string | undefined;
  @observed accessor recipientNumber: string | undefined;

  constructor(navigation: ScreenNavigation) {
    super(navigation, 'smsSettings');
    // The draft starts from the stored defaults; with no `choice` both stay undefined.
    this.senderNumber = this.choice?.defaultSenderNumber;
    this.recipientNumber = this.choice?.defaultRecipientNumber;
  }

  protected override get entered() {
    return [this.senderNumber, this.recipientNumber];
  }

  handleSenderNumberPress = (number: string): void => {
    this.senderNumber = number;
  };

  handleRecipientNumberPress = (number: string): void => {
    this.recipientNumber = number;
  };

  handleSavePress = (): void => {
    const { choice, senderNumber, recipientNumber } = this;
    if (choice) {
      // One action writes both numbers, so observers never see the new sender together with the
      // old recipient.
      runInAction(() => {
        choice.defaultSenderNumber = senderNumber;
        choice.defaultRecipientNumber = recipientNumber;
      });
    }
    this.goBack();
  };
}
