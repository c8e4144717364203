/*
 * Keeps who is selected on top of the search it extends, and reports changes through
 * selectionChanged. Taps on rows, single numbers of a contact and typed invitations all end in
 * onPeopleListItemPress, while a typed number for a transfer is reported as a string. In a
 * transfer, a new search text also checks the selection against the list.
 */
import { action, reaction } from 'mobx';
import { createRef } from 'react';
import { SEARCHING_MODE, type SearchingMode } from '../../app/appConstants';
import { passesRules } from '../../app/passesRules';
import { fill, observed, toRecord } from '../../app/state/model';
import { Contact } from '../../people/contacts/Contact';
import { isCompleteNumber, isPhoneNumber, isTypedNumber } from '../../people/phones/phoneNumberHelpers';
import { type Candidate, keyOf } from './Candidate';
import { PeopleSearch, type SelectPeopleOptions } from './PeopleSearch';

/** The selection: people from the search, and typed addresses and numbers. */
export class SelectPeopleModel extends PeopleSearch {
  /**
   * Changes assign a new array instead of altering this one, which has been handed to the screen.
   */
  @observed accessor selectedHumans: readonly Candidate[];
  @observed accessor selectedPhoneNumber = '';
  @observed accessor listsDividerVisible = false;

  /**
   * Empty while no field is mounted, so its use below is optional.
   */
  readonly searchInput = createRef<{ clearText(): void }>();

  constructor(options: SelectPeopleOptions) {
    super(options);
    // Read only here: a selectedMember in later options doesn't change the selection.
    this.selectedHumans = options.selectedMember ? [options.selectedMember] : [];
  }

  protected override onShown(): void {
    super.onShown();
    // Reports the starting selection, even an empty one, so the screen needn't work it out itself.
    this.handleSelectedPeopleListChange();
    this.untilGone(reaction(() => this.searchText, this.forgetUnseen));
  }

  get searchingMode(): SearchingMode {
    return isPhoneNumber(this.searchText) ? SEARCHING_MODE.NUMERIC : SEARCHING_MODE.TEXT;
  }

  get isNumeric(): boolean {
    return this.searchingMode === SEARCHING_MODE.NUMERIC;
  }

  // Selecting

  isHumanSelected(member: Candidate): boolean {
    return this.selectedHumans.some((selected) => isSame(selected, member));
  }

  /**
   * With a single selection a second tap keeps the person. Otherwise it toggles: from Ann and Ben,
   * a tap on Ann leaves Ben. The field is then cleared for the next name.
   */
  @action
  onPeopleListItemPress(member: Candidate): void {
    if (this.options.singleSelectionList) {
      this.selectedHumans = [member];
    } else {
      this.selectedHumans = this.isHumanSelected(member)
        ? this.selectedHumans.filter((selected) => !isSame(selected, member))
        : [...this.selectedHumans, member];
      this.searchInput.current?.clearText();
    }
    this.handleSelectedPeopleListChange();
  }

  onSelectedPeopleListItemClick(member: Candidate): void {
    this.selectedHumans = this.selectedHumans.filter((selected) => !isSame(selected, member));
    this.handleSelectedPeopleListChange();
  }

  /** The contact is then reached only by that number. */
  onContactNumberPress(contact: Contact, number: string): void {
    // A copy, because narrowing the listed contact itself would take away its other numbers. The
    // copy has the same key, so in a multiple selection a tap on another number of a selected
    // contact deselects it.
    const choice = new Contact();
    fill(choice, toRecord(contact));
    choice.avatarBase64 = contact.avatarBase64;
    choice.phones = choice.phones.filter((phone) => phone.number === number);
    choice.emails = [];
    this.onPeopleListItemPress(choice);
  }

  private handleSelectedPeopleListChange(): void {
    this.options.selectionChanged?.(this.selectedHumans);
  }

  // Selecting typed entries

  get hasTypedEntryRow(): boolean {
    const { supportsInvite, supportsTransfer } = this.options;
    if (!this.searchText || !(supportsInvite || supportsTransfer)) {
      return false;
    }
    // A number is offered unless it could be invited and somebody listed already has it. Other
    // text is offered only without supportsTransfer, as a call can't go to a mail address. The row
    // also shows for unfinished entries, which the handlers below ignore.
    return this.isNumeric ? !(supportsInvite && this.isNumberListed) : !supportsTransfer;
  }

  get isValidEmail(): boolean {
    return passesRules(this.textToSearch, 'email');
  }

  get isNumberComplete(): boolean {
    return isCompleteNumber(this.searchText);
  }

  /** Somebody in the list has the typed number. */
  get isNumberListed(): boolean {
    return [...this.mappedPeople, ...this.mappedContacts, ...this.mappedParticipants].some(({ phones }) =>
      phones.some(({ number }) => isTypedNumber(number, this.textToSearch)),
    );
  }

  handleEmailSelection = (): void => {
    if (this.isValidEmail) {
      this.onPeopleListItemPress(Contact.deserializeManuallyEnteredContact({ email: this.textToSearch }));
    }
  };

  handlePhoneNumberSelection = (): void => {
    const { searchText } = this;
    if (!this.isNumberComplete) {
      return;
    }
    if (this.options.supportsTransfer) {
      // Remembered so that the next change of the text can withdraw it: after +46701 is chosen,
      // typing +46702 reports an empty selection.
      this.selectedPhoneNumber = searchText;
      this.options.selectionChanged?.([searchText]);
    } else {
      this.onPeopleListItemPress(Contact.deserializeManuallyEnteredContact({ phone: searchText }));
    }
  };

  /** When a call is transferred, a person who is no longer in the list is deselected. */
  private forgetUnseen = action((): void => {
    // Elsewhere people stay selected while the user searches for the next one.
    if (!this.options.supportsTransfer) {
      return;
    }
    const seen = this.selectedHumans.filter((one) =>
      this.entries.some(({ member }) => member && isSame(one, member)),
    );
    // Nothing is reported while everybody selected is still listed and no number was chosen.
    if (this.selectedPhoneNumber || seen.length < this.selectedHumans.length) {
      this.selectedPhoneNumber = '';
      this.selectedHumans = seen;
      this.handleSelectedPeopleListChange();
    }
  });

  onPeopleListScroll = (offset: number): void => {
    // An offset of 0.6 counts as the top, and so does a negative one from pulling the list down.
    this.listsDividerVisible = Math.trunc(offset) > 0 && this.selectedHumans.length > 0;
  };
}

/**
 * Compares keys, not objects, since a contact chosen by one number is a copy.
 */
const isSame = (one: Candidate, other: Candidate) => keyOf(one) === keyOf(other);
