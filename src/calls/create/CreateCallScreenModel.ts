/*
 * Builds the rows of the call list and starts calls from them. Without search text the rows are
 * the recent calls followed by the team and the contacts; with it they are the matches among team,
 * contacts and customers. Presses are checked again with the same rules that mark the icons, then
 * lead to the options dialog or, for video, straight into a call.
 */
import { action, computed, untracked } from 'mobx';
import type { MessageDescriptor } from 'react-intl';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CONVERSATION_MODE } from '../../conversations/list/conversationMode';
import { underTitle } from '../../conversations/peopleSelector/ListEntry';
import { PeopleSearch } from '../../conversations/peopleSelector/PeopleSearch';
import { selectPeopleMessages } from '../../conversations/peopleSelector/texts';
import type { AnyPerson } from '../../people/AnyPerson';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { Contact } from '../../people/contacts/Contact';
import type { Participant } from '../../people/customers/Participant';
import { isPhoneNumber } from '../../people/phones/phoneNumberHelpers';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { Call } from '../call/Call';
import { RecentCalls } from './RecentCalls';
import { createCallMessages } from './texts';

/** One row of the list: somebody who can be called, or the title of what follows. */
export interface CallEntry {
  /**
   * Unique in the whole list. The prefix matters because one person can stand there twice, as
   * `recent_<jid>` and as `member_<jid>`.
   */
  key: string;
  name: string;
  party?: AnyPerson;
  /** The number to call. Without one the person is called. */
  number?: string | undefined;
  /** Of a recent call. */
  callDate?: Date;
  /**
   * Set only on headings, which are drawn from this and not from `name`.
   */
  title?: MessageDescriptor;
}

/** Lists the recent calls, the team, the contacts, and what a search finds. */
export class CreateCallScreenModel extends PeopleSearch {
  /** The recent calls, which stand on top, are being loaded. */
  @observed accessor isOpening = true;
  @observed accessor callOptionsDialogVisible = false;
  /** The entry for which the call options are open. */
  @observed accessor chosen: Pick<CallEntry, 'party' | 'number'> = {};

  private readonly recentCalls = new RecentCalls();
  private readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    // The user's own jid is filtered out, as nobody calls themselves.
    super({ filteredJids: [StoreAwareModel.stores.userStore.jid] });
    this.navigation = navigation;
  }

  protected override onShown(): void {
    super.onShown();
    this.loadUntilDone(async () => {
      try {
        await this.recentCalls.load();
      } finally {
        // Cleared after the first attempt even if it fails, so the team and contacts don't wait
        // for the recent calls. The error still goes on to `loadUntilDone`, and a later success
        // adds the recent calls.
        this.isOpening = false;
      }
    });
    this.loadUntilDone(() => this.stores.contactsStore.getAccountContactsWithAvatars());
  }

  /** Whether a number is typed, and no name. */
  get isNumeric(): boolean {
    return isPhoneNumber(this.textToSearch);
  }

  @computed get callEntries(): CallEntry[] {
    const { contactsHeader, customersHeader } = selectPeopleMessages;
    const { peopleHeader, recentCallsHeader } = createCallMessages;
    if (this.textToSearch) {
      return [
        ...underTitle('PEOPLE_HEADER_KEY', peopleHeader, this.mappedPeople.map(entryOfMember)),
        ...underTitle('CONTACTS_HEADER_KEY', contactsHeader, this.mappedContacts.map(entryOfContact)),
        ...underTitle('CUSTOMERS_HEADER_KEY', customersHeader, this.mappedParticipants.map(entryOfMember)),
      ];
    }
    // For a call with a number, the number serves as key and name, as in `recent_+46701740123`.
    // Otherwise the person's jid and name do.
    const recent = this.recentCalls.shown.map(
      ({ date, jid, number, person }): CallEntry => ({
        key: `recent_${number ?? jid}`,
        name: number ?? person.name,
        party: person,
        number,
        callDate: date,
      }),
    );
    return [
      ...(recent.length ? [{ key: 'RECENT_CALLS_HEADER_KEY', name: '', title: recentCallsHeader }] : []),
      ...recent,
      ...underTitle('PEOPLE_HEADER_KEY', peopleHeader, this.everybody),
    ];
  }

  private get everybody(): CallEntry[] {
    const { contactsStore, peopleStore, userStore } = this.stores;
    const { peopleWithoutMe } = peopleStore;
    // Both lists are read outside `untracked`, so that a change of either still rebuilds the rows.
    // A changed name or `canBeCalled` alone doesn't.
    const { renderedContacts } = contactsStore;
    // Untracked: else each of thousands of names and numbers would be watched.
    return untracked(() => [
      ...peopleWithoutMe.map(entryOfMember),
      ...renderedContacts
        .filter((contact) => contact.jid !== userStore.jid && contact.canBeCalled)
        .map(entryOfContact),
    ]);
  }

  protected override canBeChosen(person: Participant | Contact): boolean {
    return person.canBeCalled;
  }

  /** False while the user is in a call with this person. */
  canCall({ number, party }: CallEntry): boolean {
    // A number can be called even during another call; only a person is checked against the
    // running calls.
    return !!number || (!!party?.canBeCalled && this.isFree(party));
  }

  canCallWithVideo({ number, party }: CallEntry): boolean {
    // Not every kind of party has `hasOnlineResources`, and those without it can't be called with
    // video.
    return (
      !number && !!party && 'hasOnlineResources' in party && !!party.hasOnlineResources && this.isFree(party)
    );
  }

  private isFree({ jid }: AnyPerson): boolean {
    // A party without a jid can't be matched with a running call, so it counts as free.
    return !jid || this.stores.callsStore.canUserStartCall({ jid });
  }

  onItemPhonePress(entry: CallEntry): void {
    if (this.canCall(entry)) {
      const { number, party } = entry;
      // Only one of the two is passed on. With a number the dialog gets no person, even if the
      // entry has one.
      this.showCallOptions(number ? { number } : { party });
    }
  }

  onEnteredPhoneNumberPress = (): void => this.showCallOptions({ number: this.textToSearch });

  onItemVideoPress(entry: CallEntry): void {
    if (this.canCallWithVideo(entry)) {
      const jid = entry.party!.jid!;
      const type = Call.getCallTypeBasedOnConversationPerson(entry.party);
      // The call must exist before the screen opens, since the route finds it by its id.
      const { id: callId } = this.stores.callsStore.initiateCall({ jid, type, video: true });
      this.navigation.navigate('Call', { callId });
    }
  }

  /**
   * One action sets both, so the dialog never opens with the entry chosen before.
   */
  @action private showCallOptions(chosen: CreateCallScreenModel['chosen']): void {
    this.chosen = chosen;
    this.callOptionsDialogVisible = true;
  }

  onCallOptionsDialogClose = (): void => {
    // `chosen` stays as it is, so the dialog keeps its content while it closes.
    this.callOptionsDialogVisible = false;
  };

  onNewGroupCallPress = (): void =>
    this.navigation.navigate('CreateConversation', {
      conversationMode: CONVERSATION_MODE.NEW_CALL,
      transition: 'modal',
    });

  onKeypadPress = (): void => this.navigation.navigate('DialPad', { transition: 'modal' });
}

/**
 * Serves team members and customers alike.
 */
const entryOfMember = (member: ConversationPerson): CallEntry => ({
  key: `member_${member.jid}`,
  name: member.name,
  party: member,
});

const entryOfContact = (contact: Contact): CallEntry => ({
  key: `contact_${contact.key}`,
  name: contact.listedName,
  party: contact,
});
