import { action } from 'mobx';
import { Model, saved, savedList } from '../../app/state/model';
import type { ParticipantPhone } from '../../people/customers/ParticipantPhone';
import { UserPhone } from '../../people/phones/UserPhone';
import { VirtualNumber } from '../../people/phones/VirtualNumber';

type RecipientPhone = UserPhone | ParticipantPhone;

/** Sender and recipient numbers of a conversation's SMS. The user can choose others on the settings screen. */
export class SmsSettings extends Model {
  @saved accessor defaultSenderNumber: string | undefined;
  @saved accessor defaultRecipientNumber: string | undefined;
  /** The user's own numbers that can send SMS, the preferred ones first. */
  @savedList(() => VirtualNumber) accessor senderNumbers: readonly VirtualNumber[] = [];
  @savedList<RecipientPhone>(() => UserPhone) accessor recipientNumbers: readonly RecipientPhone[] = [];

  @action
  setNumbers(senderNumbers: readonly VirtualNumber[], recipientNumbers: readonly RecipientPhone[]): void {
    this.senderNumbers = senderNumbers;
    this.recipientNumbers = recipientNumbers;
    this.defaultSenderNumber = senderNumbers[0]?.phoneNumber;
    this.defaultRecipientNumber = recipientNumbers[0]?.number;
  }
}
