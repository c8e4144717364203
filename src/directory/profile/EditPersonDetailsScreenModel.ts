/*
 * Takes the user's profile into editable fields, checks them as they change and sends them to the
 * user store. `reloadData` fills the fields, the handlers for email and numbers update a value
 * together with its validity, and `isValid` and `isSaving` sum this up for the save button. The
 * phones are mutable objects shared with the row components and the label screen, so a label
 * chosen there is already in `userPhones` when the form is saved.
 */
import type { Id } from 'core-client';
import { action } from 'mobx';
import { PROFILE_UPLOAD_STATUS } from '../../app/appConstants';
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { observed } from '../../app/state/model';
import { EMAIL } from '../../app/validationPatterns';
import { UserPhone } from '../../people/phones/UserPhone';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { OwnPicture } from './OwnPicture';
import { LABELS } from './phoneLabels';
import { editPersonDetailsMessages } from './texts';

/** The form with the user's own profile. It works on copies until it is saved. */
export class EditPersonDetailsScreenModel extends NavigatingScreenModel {
  @observed accessor userRole = '';
  @observed accessor userPosition = '';
  @observed accessor userEmail = '';
  @observed accessor userPhones: readonly UserPhone[] = [];
  @observed accessor userEmailValid = true;
  /**
   * By the phone's id. A new phone is missing here until something is typed, so that it isn't marked as invalid at
   * once.
   */
  @observed accessor userPhonesValid: Readonly<Record<Id, boolean>> = {};

  readonly picture = new OwnPicture();

  /** The profile when the form was opened, since it may be reloaded meanwhile. */
  private readonly original = this.copyProfile();

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    // `original` is a field and so is set right after `super`, before `reloadData` makes a second,
    // separate copy for the fields. Typing therefore can't change what is later passed as the
    // original.
    this.reloadData();
  }

  /**
   * Phones are changed in place, so they are listed by their contents: the same objects would look
   * unchanged after an edit.
   */
  protected override get entered() {
    return [this.userPosition, this.userEmail, this.userPhones.map((phone) => phone.serialize())];
  }

  /**
   * A phone without an entry doesn't block saving. With `{ a: true }` and an untouched new phone
   * `b` the form can be saved; `{ a: true, b: false }` prevents it.
   */
  get isValid(): boolean {
    return this.userEmailValid && !Object.values(this.userPhonesValid).includes(false);
  }

  get isSaving(): boolean {
    return this.stores.userStore.uploadProfileStatus === PROFILE_UPLOAD_STATUS.LOADING;
  }

  @action
  reloadData(): void {
    const { email, phones, position } = this.copyProfile();
    this.userRole = this.stores.userStore.role;
    this.userPosition = position;
    this.userEmail = email;
    this.userPhones = phones;
    this.userEmailValid = isValidEmail(email);
    this.userPhonesValid = Object.fromEntries(
      this.userPhones.map((phone) => [phone.id, isValidNumber(phone.number)]),
    );
    // Comes after the validity map is built, so the added empty row has no entry in it and isn't
    // marked.
    if (!this.userPhones.length) {
      this.onAddPhoneClick();
    }
  }

  private copyProfile() {
    const { email, phones, position } = this.stores.userStore;
    return { email, position, phones: phones.map((phone) => UserPhone.deserialize(phone.serialize())) };
  }

  onPositionChangeText = (text: string): void => {
    this.userPosition = text;
  };

  onEmailAddressChangeText = action((text: string): void => {
    this.userEmail = text.trim();
    this.userEmailValid = isValidEmail(this.userEmail);
  });

  // Phones

  @action
  onPhoneNumberChangeText(phone: UserPhone, text: string): void {
    // Typing gives a new phone its first entry. Clearing the text then stores false, and the form
    // stays invalid until the row is filled or removed.
    phone.setNumber(text);
    this.userPhonesValid = { ...this.userPhonesValid, [phone.id]: isValidNumber(text) };
  }

  /** Uses the first label that no other phone has. */
  onAddPhoneClick = (): void => {
    const labels = LABELS(intl);
    const taken = this.userPhones.map(({ label }) => label);
    const phone = new UserPhone();
    // With Mobile taken, the next two phones get Home and Work. Once all five labels are in use,
    // the first is given again.
    phone.label = labels.find((label) => !taken.includes(label)) ?? labels[0]!;
    this.userPhones = [...this.userPhones, phone];
  };

  onPhoneLabelClick(phone: UserPhone): void {
    this.navigation.navigate('ChoosePhoneLabel', { editedPhone: phone });
  }

  /** Asks before a number is removed, but not for an empty field. */
  onPhoneRemoveClick(phone: UserPhone): void {
    if (!phone.number.trim()) {
      this.removePhone(phone);
      return;
    }
    const { optionCancel, optionConfirmDeletePhoneNumber } = editPersonDetailsMessages;
    showActionSheet([
      {
        text: intl.formatMessage(optionConfirmDeletePhoneNumber),
        callback: () => this.removePhone(phone),
        destructive: true,
      },
      { text: intl.formatMessage(optionCancel), cancel: true },
    ]);
  }

  @action
  removePhone(phone: UserPhone): void {
    // The entry goes with the phone, or a removed invalid number would keep `isValid` false. The
    // list is compared by identity, so the caller has to pass the held object.
    const { [phone.id]: _, ...others } = this.userPhonesValid;
    this.userPhones = this.userPhones.filter((held) => held !== phone);
    this.userPhonesValid = others;
  }

  // Saving

  onSavePersonDetailsClick = async (): Promise<void> => {
    if (this.isSaving) {
      return;
    }
    // Rows with an empty number are left out here, which is why an untouched row needn't be valid.
    await this.saveAndLeave(
      () =>
        this.stores.userStore.saveUserProfile(
          {
            position: this.userPosition,
            email: this.userEmail,
            phones: this.userPhones.filter(({ number }) => number),
          },
          this.original,
        ),
      intl.formatMessage(editPersonDetailsMessages.errorSaveUserData),
    );
  };
}

const isValidEmail = (email: string) => passesRules(email, EMAIL);
const isValidNumber = (number: string) => passesRules(number, 'required');
