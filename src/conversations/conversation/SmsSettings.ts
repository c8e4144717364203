import { action } from 'mobx';
import { Model, saved, savedList } from '../../app/state/model';
import { UserPhone } from '../../people/phones/UserPhone';
import { VirtualNumber } from '../../people/phones/VirtualNumber';

/** From which number to which the SMS of a conversation go. The settings screen lets the user choose others. */
export class SmsSettings extends Model {
  @saved accessor defaultSenderNumber: string | undefined;
  @saved accessor defaultRecipientNumber: string | undefined;
  /** The user's own that can send SMS, those to be preferred first. */
  @savedList(() => VirtualNumber) accessor senderNumbers: readonly VirtualNumber[] = [];
  @savedList(() => UserPhone) accessor recipientNumbers: readonly UserPhone[] = [];

  @action
  setNumbers(senderNumbers: readonly VirtualNumber[], recipientNumbers: readonly UserPhone[]): void {
    this.senderNumbers = senderNumbers;
    this.recipientNumbers = recipientNumbers;
    this.defaultSenderNumber = senderNumbers[0]?.phoneNumber;
    this.defaultRecipientNumber = recipientNumbers[0]?.number;
  }
}
