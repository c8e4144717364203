import type { Addr } from 'core-client';
import { action, runInAction } from 'mobx';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationPeopleStore } from '../ConversationPeopleStore';
import type { Contact } from '../contacts/Contact';
import { firstBy } from '../contacts/firstBy';
import type { PhoneNumberPerson } from '../members/PhoneNumberPerson';
import { removeNonDigits } from './stringHelpers';

type Numbers = readonly PhoneNumberPerson[];

/**
 * Finds the users and the contacts who have the phone numbers in conversations; `owner` of a number chooses among them. No
 * event tells when a number passes to somebody else.
 */
export class NumberOwners extends StorePart<
  ConversationPeopleStore,
  'getConversationPersonByJid' | 'getLimitedConversationPeopleDetailsByJid' | 'phoneNumbers'
> {
  /** Looks for the owners of new numbers: first among the account's contacts, then among all users. */
  matchRelatedPhoneConversations(phoneNumbers: Numbers): Promise<void> {
    return this.match(phoneNumbers, async (numbers) => {
      const { userStore } = this.stores;
      const session = userStore.uniqueLocalId;
      const searches = numbers.map((number) => this.findContact(number));
      await Promise.allSettled(searches);
      userStore.throwIfOtherUser(session);
      const others = numbers.filter(({ relatedContact }) => !relatedContact);
      await this.setUsers(others, await this.findUsers(others));
      // Fails when one of them has, and is then tried again.
      await Promise.all(searches);
    });
  }

  /** Finds out who has the known numbers by now. One request does for all, unless a contact's has changed hands. */
  check(phoneNumbers: Numbers): Promise<void> {
    return this.match(phoneNumbers, async (numbers) => {
      const isUsers = ({ relatedContact, relatedUserJid }: PhoneNumberPerson) =>
        !relatedContact || !!relatedUserJid;
      const users = await this.findUsers(
        numbers.filter((number) => isUsers(number) || number.relatedContact?.userJid),
      );
      const outdated = numbers.filter(({ phoneNumber, relatedContact }) => {
        const userJid = relatedContact?.userJid;
        return userJid && userJid !== users.get(removeNonDigits(phoneNumber))?.user_jid;
      });
      await Promise.all(outdated.map((number) => this.findContact(number)));
      await this.setUsers(numbers.filter(isUsers), users);
    });
  }

  /**
   * Gives each number the contact who has it now. The address book is on this phone, so the service is only asked for
   * numbers whose contact is gone from it: another of the user's phones may have one.
   */
  @action onContactsSynchronized(): void {
    const { phoneNumbers } = this.store;
    const byNumber = contactsByNumber(this.stores.contactsStore.contacts, phoneNumbers);
    const [lost, others]: [PhoneNumberPerson[], PhoneNumberPerson[]] = [[], []];
    for (const number of phoneNumbers) {
      const former = number.relatedContact;
      const contact = byNumber.get(removeNonDigits(number.phoneNumber)) ?? null;
      number.setRelatedContact(contact);
      if (!contact) {
        (former ? lost : others).push(number);
      }
    }
    this.matchRelatedPhoneConversations(lost);
    this.check(others);
  }

  resetState(): void {}

  /** Ends with the first attempt and never fails, since conversations wait for it. Retries go on in the background. */
  private match(phoneNumbers: Numbers, attempt: (numbers: Numbers) => Promise<void>): Promise<void> {
    // A withheld number has no digits, and would match every other text without any.
    const numbers = phoneNumbers.filter(({ phoneNumber }) => removeNonDigits(phoneNumber));
    return new Promise((resolve) => {
      untilAnswered(() => attempt(numbers).finally(resolve));
    });
  }

  private async findContact(number: PhoneNumberPerson): Promise<void> {
    const contacts = await this.stores.contactsStore.searchContacts(number.phoneNumber);
    const contact = contactsByNumber(contacts, [number]).get(removeNonDigits(number.phoneNumber));
    if (contact) {
      number.setRelatedContact(contact);
    }
  }

  /** Yields the users by the digits of their numbers. */
  private async findUsers(numbers: Numbers): Promise<ReadonlyMap<string | null, { user_jid: Addr }>> {
    if (numbers.length === 0) {
      return new Map();
    }
    const phone = numbers.map(({ phoneNumber }) => phoneNumber);
    const users = await this.stores.userStore.ask(({ User }) => User.findUser({ phone }));
    return firstBy(users, (user) => removeNonDigits(user.phone));
  }

  private async setUsers(numbers: Numbers, users: Awaited<ReturnType<typeof this.findUsers>>): Promise<void> {
    runInAction(() => {
      for (const number of numbers) {
        number.setRelatedUserJid(users.get(removeNonDigits(number.phoneNumber))?.user_jid ?? null);
      }
    });
    const jids = numbers.flatMap(({ relatedUserJid }) => relatedUserJid ?? []);
    await this.store.getLimitedConversationPeopleDetailsByJid(
      jids.filter((jid) => this.store.getConversationPersonByJid(jid).isUnknown),
    );
  }
}

/**
 * The contacts who have the numbers, by their digits. Compares them as they were typed and with the country's code. Of
 * two contacts with the same number, the first counts.
 */
function contactsByNumber(contacts: readonly Contact[], numbers: Numbers): ReadonlyMap<string, Contact> {
  const found = new Map<string, Contact>();
  const wanted = new Set(numbers.map(({ phoneNumber }) => removeNonDigits(phoneNumber)));
  // A withheld number has none.
  wanted.delete('');
  if (wanted.size > 0) {
    for (const contact of contacts) {
      for (const { normalizedNumber, number } of contact.phones) {
        for (const digits of [removeNonDigits(number), removeNonDigits(normalizedNumber)]) {
          if (wanted.has(digits) && !found.has(digits)) {
            found.set(digits, contact);
          }
        }
      }
    }
  }
  return found;
}
