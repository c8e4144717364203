/*
 * Represents a phone number by its chat address and borrows name, presence and picture from the
 * owner, if one is known. The owner is derived at each reading from the joined chat, the related
 * user or the related contact. When the user or contact changes, the setters write the field
 * first, then leave a view shared with the former owner, and last look for a chat of the new one
 * to merge with.
 */
import type { Addr } from 'core-client';
import { action } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { PHONE_AVATAR_SRC, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { makeLocalId } from '../../app/localId';
import { saved, savedModel } from '../../app/state/model';
import type { AnyPerson } from '../AnyPerson';
import type { ConversationPerson } from '../ConversationPeopleStore';
import { Contact } from '../contacts/Contact';
import { Member } from './Member';
import { MEMBER_TYPES } from './memberTypes';

/** A phone number in a conversation, and its owner when there is one. */
export class PhoneNumberPerson extends Member<'PHONE_NUMBER'> {
  @savedModel(() => Contact) accessor relatedContact: Contact | null = null;
  /** A user of the service with this number. */
  @saved accessor relatedUserJid: Addr | null = null;

  /**
   * The address is optional because the table of classes for saved members requires constructors
   * that work without arguments.
   */
  constructor(jid: Addr | null = null) {
    super();
    this.type = MEMBER_TYPES.PHONE_NUMBER;
    this.jid = jid;
  }

  get phoneNumber(): string {
    return parseJid(this.jid ?? '').local;
  }

  get relatedUser(): ConversationPerson | undefined {
    if (!this.relatedUserJid) {
      return undefined;
    }
    const user = this.stores.conversationPeopleStore.getConversationPersonByJid(this.relatedUserJid);
    // A placeholder counts as no user; otherwise it would hide the related contact in `owner`.
    return user.isUnknown ? undefined : user;
  }

  /** The owner, when the service has merged the number's conversation with the chat with them. */
  private get joinedPerson(): ConversationPerson | undefined {
    const conversation = this.stores.conversationsStore.getConversationByJid(this.jid);
    const person = conversation?.joinedChat?.people[0]?.data;
    return person?.isUnknown ? undefined : person;
  }

  /** The number's owner, if known. */
  get owner(): AnyPerson | null {
    // The person in the joined chat comes first, then the user with this number, and the contact
    // last.
    return this.joinedPerson ?? this.relatedUser ?? this.relatedContact;
  }

  override get name(): string {
    // An owner can have an empty name, hence `||`: the contact's name is tried next, and then the
    // number itself.
    return this.owner?.name || this.relatedContact?.name || this.phoneNumber;
  }

  override get presenceStatus(): PresenceStatus {
    return this.owner?.presenceStatus ?? PRESENCE_STATUS.UNAVAILABLE;
  }

  override get avatar(): string | null {
    // A known owner without a picture yields null here, not the phone picture.
    return this.owner ? this.owner.avatar : PHONE_AVATAR_SRC;
  }

  override get canBeCalled(): boolean {
    return true;
  }

  @action setRelatedUserJid(jid: Addr | null): void {
    const former = this.relatedUserJid;
    if (jid !== former) {
      this.relatedUserJid = jid;
      this.changeOwner(former);
    }
  }

  @action setRelatedContact(contact: Contact | null): void {
    const former = this.relatedContact?.jid ?? null;
    // The contact is replaced even if the address is the same, so that newer data gets in; the
    // merged view is touched only when the address differs.
    this.relatedContact = contact;
    if (former !== (contact?.jid ?? null)) {
      this.changeOwner(former);
    }
  }

  /** What the next owner writes must not come to the chat with the former one. */
  private changeOwner(former: Addr | null): void {
    const conversation = this.stores.conversationsStore.getConversationByJid(this.jid);
    // A merge made here is left whoever the partner is, since it is worked out anew below. One
    // made by the service is left only if it joins the chat with the former owner.
    const isJoined = conversation?.isTempMergeView || conversation?.joinedChat?.jid?.bare === former;
    if (former && isJoined) {
      conversation?.leaveMergeView();
    }
    this.assignTempMergeViewIdIfNeeded();
  }

  /** Merges the number's conversation with the owner's chat. Only here: the service doesn't know of it. */
  assignTempMergeViewIdIfNeeded(): void {
    const { conversationsStore } = this.stores;
    const conversation = conversationsStore.getConversationByJid(this.jid!);
    const partnerJids = [
      this.relatedUserJid,
      this.relatedContact?.userJid,
      this.relatedContact?.participantJid,
    ];
    // The first address that has a conversation wins. If the related user has none but the
    // contact's `userJid` does, that one becomes the partner.
    const partner = partnerJids
      .map((jid) => (jid ? conversationsStore.getConversationByJid(jid) : undefined))
      .find(Boolean);
    // A merge view that came from the service must not be overwritten by a local one.
    const isJoinedByService = conversation?.mergeViewId && !conversation.isTempMergeView;
    if (!conversation || !partner || isJoinedByService) {
      return;
    }
    // A partner who already has an id keeps it, so several numbers of one owner end up in the same
    // view.
    if (!partner.mergeViewId) {
      partner.setTempMergeViewId(makeLocalId());
    }
    conversation.setTempMergeViewId(partner.mergeViewId!);
  }
}
