import type { Id } from 'core-client';
import { action } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { makeLocalId } from '../../app/localId';
import { passesRules } from '../../app/passesRules';
import { observed } from '../../app/state/model';
import { EMAIL } from '../../app/validationPatterns';
import { onBackButton } from '../../platform/device/backButton';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { invitePeopleMessages } from './texts';

export interface InviteField {
  readonly id: Id;
  readonly text: string;
}

/** Invites people to the team, or recommends the service to friends, by typed addresses or numbers. */
export class InvitePeopleScreenModel extends NavigatingScreenModel {
  /** The last field is empty, for the next address or number. */
  @observed accessor fields: readonly InviteField[] = [newField()];
  @observed accessor submitInProgress = false;
  @observed accessor exitModalDialogVisible = false;

  readonly isSms: boolean;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.isSms = navigation.params.inviteBy === 'sms';
  }

  protected override onShown(): void {
    this.untilGone(onBackButton(this.handleHardwareBackPress));
  }

  protected override get entered() {
    return this.values;
  }

  // The form

  isFieldValid({ text }: InviteField): boolean {
    return !text || passesRules(text, this.isSms ? 'required' : EMAIL);
  }

  /** There is an address or number, and all of them are valid. */
  get isValid(): boolean {
    return this.values.length > 0 && this.fields.every((field) => this.isFieldValid(field));
  }

  private get values(): string[] {
    return this.fields.map(({ text }) => text).filter(Boolean);
  }

  /** Some keyboards add a space after a word, which no address has. */
  @action
  onChangeText(id: Id, typed: string): void {
    const text = this.isSms ? typed : typed.trim();
    this.fields = this.fields.map((field) => (field.id === id ? { id, text } : field));
    const last = this.fields.at(-1)!;
    if (last.text && this.isFieldValid(last)) {
      this.fields = [...this.fields, newField()];
    }
  }

  // Sending

  onSubmit = async (): Promise<void> => {
    if (this.submitInProgress) {
      return;
    }
    const { inviteStore, notificationsStore } = this.stores;
    const { values } = this;
    this.submitInProgress = true;
    try {
      await (this.navigation.params.inviteMode === 'refer'
        ? inviteStore.referFriends(values)
        : inviteStore.sendInvite(values, this.isSms ? 'sms' : 'email'));
      notificationsStore.addTextNotification(
        intl.formatMessage(invitePeopleMessages.notificationInviteSuccess),
      );
      this.navigation.goBackWhenDone();
      this.fields = [newField()];
    } catch (error) {
      handleApiError({
        error,
        message: intl.formatMessage(invitePeopleMessages.inviteFailedDefaultMessage),
      });
    }
    this.submitInProgress = false;
  };

  // Leaving

  onClosePress = (): void => {
    if (!this.askBeforeExit()) {
      this.navigation.goBack();
    }
  };

  handleHardwareBackPress = (): boolean => this.askBeforeExit();

  /** Asks before typed addresses are lost, but not while they are being sent. */
  private askBeforeExit(): boolean {
    this.exitModalDialogVisible = this.isValid && !this.submitInProgress;
    return this.exitModalDialogVisible;
  }

  closeExitDialog = (): void => {
    this.exitModalDialogVisible = false;
  };

  onExitWithoutInvitePress = (): void => {
    this.closeExitDialog();
    this.navigation.goBack();
  };

  onExitWithInvitePress = (): void => {
    this.closeExitDialog();
    this.onSubmit();
  };
}

function newField(): InviteField {
  return { id: makeLocalId(), text: '' };
}
