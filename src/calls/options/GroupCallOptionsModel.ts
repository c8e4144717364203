/*
 * Holds the state of the group call sheet and carries out its options. Loading finds out whether a
 * conference is running and keeps its token for joining. The options go through `run`, which lets
 * the guard deal with another active call first and supplies `isWanted`. As the user can close the
 * sheet during any wait, each option asks `isWanted` again before it enters a call or closes the
 * sheet.
 */
import type { CallInvitee, SipToken } from 'core-client';
import { action, runInAction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import type { UserPhone } from '../../people/phones/UserPhone';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ActiveCallGuard } from './ActiveCallGuard';
import { enterConference, GROUP_CALL_PARTICIPANT_TYPES, startGroupCall } from './groupCalls';
import { groupCallOptionsMessages } from './texts';

export interface GroupCallOptionsProps {
  conversation: Conversation;
  navigate: ScreenNavigation['navigate'];
  /** Asks the opener to hide the sheet. */
  onClose: () => void;
  /** Asks the opener to show how others can dial in. */
  onJoinInfoPress: () => void;
  visible?: boolean;
}

/** The ways into a group's conference. */
export class GroupCallOptionsModel extends StoreAwareModel {
  /**
   * Shared with the dialog, which renders the guard's question and hides the sheet meanwhile.
   */
  readonly guard = new ActiveCallGuard();
  @observed accessor conferenceInProgress = false;
  /** The user's own numbers, which the service can call. */
  @observed accessor detailsVisible = false;
  @observed accessor loading = false;
  /**
   * Set only while a conference is known to run. When undefined, joining has to start one to get a
   * token.
   */
  private activeConferenceSipToken: SipToken | undefined;
  /**
   * Number of the latest load. An older one that finishes late sees a different number and leaves
   * the state alone.
   */
  private lastLoad = 0;
  /** Those of the last rendering. */
  props: GroupCallOptionsProps;

  constructor(props: GroupCallOptionsProps) {
    super();
    this.props = props;
  }

  /** Guests have no phones. */
  get canCallPhones(): boolean {
    return !this.stores.userStore.userIsGuest;
  }

  get userPhones(): UserPhone[] {
    return this.stores.userStore.phones.filter(({ isRegular }) => isRegular);
  }

  /** The sheet is opened. */
  async loadOngoingConferenceMembers(): Promise<void> {
    // If load 1 is still waiting when load 2 begins, `lastLoad` is 2, so the result of load 1 is
    // ignored and the progress display stays until load 2 is done.
    const load = ++this.lastLoad;
    this.guard.reset();
    this.loading = true;
    try {
      const { Call: service } = await getCoreClient();
      const { participants = [], sip_token } = await service.getGroupCallInfo(this.props.conversation.id);
      runInAction(() => {
        if (load === this.lastLoad) {
          this.conferenceInProgress = participants.length > 0;
          this.activeConferenceSipToken = this.conferenceInProgress ? sip_token : undefined;
        }
      });
    } catch (error) {
      // A failed load leaves the previous conference state and token as they were.
      handleApiError({ error, errorHandled: true });
    }
    if (load === this.lastLoad) {
      this.loading = false;
    }
  }

  onJoinCall = (): void =>
    this.run(async (isWanted) => {
      const token = this.activeConferenceSipToken ?? (await startGroupCall(this.props.conversation.id));
      if (isWanted()) {
        this.enter(token);
      }
    });

  /**
   * The conference is started without invitees, who are handed to `enterConference` to be called
   * later. In a group of the user, Ann and Ben, two invitees remain.
   */
  onCallEveryone = (): void =>
    this.run(async (isWanted) => {
      const { conversation } = this.props;
      const { jid: own } = this.stores.userStore;
      const others = conversation.usersInGroup.filter(({ jid }) => jid !== own);
      const { USER } = GROUP_CALL_PARTICIPANT_TYPES;
      const invitees = others.map(({ jid }) => ({ participant_type: USER, participantid: jid }));
      const token = await startGroupCall(conversation.id);
      if (isWanted()) {
        this.enter(token, invitees);
      }
    });

  /**
   * The service rings the user's phone, so no call is entered in the app and there is no
   * navigation.
   */
  onCallMyPhoneCall = (number: string): void =>
    this.run(async (isWanted) => {
      const { callsStore, notificationsStore } = this.stores;
      // The current call is put on hold before the phone is rung. The wait may outlast the sheet,
      // hence the check that follows.
      await callsStore.activeCall?.hold();
      if (!isWanted()) {
        return;
      }
      const { NUMBER } = GROUP_CALL_PARTICIPANT_TYPES;
      await startGroupCall(this.props.conversation.id, [{ participant_type: NUMBER, participantid: number }]);
      // The request has succeeded by now, so the notification appears even if the sheet was closed
      // meanwhile. Only the closing depends on `isWanted`.
      if (isWanted()) {
        this.closeDialog();
      }
      notificationsStore.addTextNotification(intl.formatMessage(groupCallOptionsMessages.calling));
    });

  showDetails = (): void => {
    this.detailsVisible = true;
    this.loadPhoneNumbersLocationData();
  };

  /** For the flags beside the numbers. */
  private async loadPhoneNumbersLocationData(): Promise<void> {
    this.loading = true;
    // A failed lookup is ignored, as the numbers can be called without it.
    await PhoneNumber.updateBasicPhonesLocationData(this.userPhones).catch(() => {});
    this.loading = false;
  }

  /**
   * Resetting the guard withdraws an option still being prepared. The details are folded away too,
   * so the next opening starts with the main options.
   */
  closeDialog = action((): void => {
    this.guard.reset();
    this.detailsVisible = false;
    this.loading = false;
    this.props.onClose();
  });

  /**
   * Errors of a withdrawn option are dropped, so they don't disturb a sheet that was closed or
   * opened again. On success `loading` is left on here, because `closeDialog` turns it off.
   */
  private run(start: (isWanted: () => boolean) => Promise<void>): void {
    this.guard.checkForActiveCall(async (isWanted) => {
      this.loading = true;
      try {
        await start(isWanted);
      } catch (error) {
        if (isWanted()) {
          this.loading = false;
          handleApiError({ error });
        }
      }
    });
  }

  /**
   * The call is created first, since its id is needed for navigating. It may be a colleague's
   * incoming call that was answered instead.
   */
  private enter(token: SipToken, invitees?: readonly CallInvitee[]): void {
    const { conversation, navigate } = this.props;
    const { id: callId } = enterConference(token, conversation.id, invitees);
    this.closeDialog();
    navigate('Call', { callId });
  }
}
