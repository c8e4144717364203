import { action, reaction, when } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { onBackButton } from '../../platform/device/backButton';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { backAction } from '../../shell/navigation/navigationActions';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { Call } from '../call/Call';
import { CallFeedbackModel } from '../feedback/CallFeedbackModel';
import { type ConferenceMemberRow, getMappedConferenceMembers } from './conferenceMembers';
import { callMessages } from './texts';

/** Screens from which a call is started. They are closed with its screen, unless that has come over them. */
const OPENERS = ['CreateCall', 'DialPad'];

/** Shows one call in whatever state it is; the call itself lives in the calls store. */
export class CallScreenModel extends NavigatingScreenModel {
  @observed accessor conferenceJoinInfoDialogVisible = false;
  private readonly isFromDialpad: boolean;
  private lastCall: Call | undefined;
  private readonly feedbacks = new Map<Call, CallFeedbackModel>();

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.isFromDialpad = navigation.params.isFromDialpad ?? false;
  }

  /**
   * Which call the screen shows: one that rings, else the one that the user has turned to here, also when it is over,
   * else one whose rating another call has interrupted. With none the screen closes.
   */
  private get shownCall(): Call | undefined {
    const { calls, ringingCalls } = this.stores.callsStore;
    const { chosenCall } = this;
    const interrupted = [...this.feedbacks.values()].find(
      ({ call, optionsLoaded }) => optionsLoaded && calls.has(call.id),
    );
    return ringingCalls[0] ?? chosenCall ?? interrupted?.call;
  }

  private get chosenCall(): Call | undefined {
    const call = this.stores.callsStore.calls.get(this.navigation.params.callId ?? '');
    return call?.wasMissed ? undefined : call;
  }

  /** What is drawn: also the last call, while the screen slides out. */
  get renderedCall(): Call | undefined {
    this.lastCall = (this.navigation.isLeft ? undefined : this.shownCall) ?? this.lastCall;
    return this.lastCall;
  }

  /** Beside the one that is shown. */
  get otherCallsOnHold(): number {
    return this.stores.callsStore.callsOnHold.filter((call) => call !== this.renderedCall).length;
  }

  /** Guests have no colleagues to transfer a call to. */
  get canTransfer(): boolean {
    const { appViewSettingsStore, userStore } = this.stores;
    return !appViewSettingsStore.callsTransferHidden && !userStore.userIsGuest;
  }

  get conferenceMembers(): ConferenceMemberRow[] {
    return getMappedConferenceMembers(this.renderedCall?.conferenceMembers ?? []);
  }

  protected override onShown(): void {
    this.untilGone(onBackButton(this.handleHardwareBackPress));
    this.untilGone(
      reaction(
        // Another screen that lies over this one would close, too.
        () => !this.shownCall && this.navigation.isOnTop,
        (isDone) => isDone && this.navigation.goBack(),
        { fireImmediately: true },
      ),
    );
    this.untilGone(
      reaction(
        () => (this.chosenCall?.hasEnded ? this.stores.callsStore.activeCall : undefined),
        (running) => running && this.giveWayTo(running),
        { fireImmediately: true },
      ),
    );
  }

  /** A second call that is over, or has failed, leaves the screen to the one that goes on. */
  private giveWayTo(running: Call): void {
    if (this.chosenCall?.hasEndedWithError) {
      const { callEndErrorReason } = callMessages;
      this.stores.notificationsStore.addTextNotification(intl.formatMessage(callEndErrorReason));
    }
    this.turnTo(running);
  }

  private turnTo(call: Call): void {
    this.navigation.setParams({ callId: call.id });
  }

  handleHardwareBackPress = (): boolean => {
    this.navigateBack();
    return true;
  };

  /** Done when the call no longer rings: the one in which the user speaks is put on hold before. */
  answerCall = async (): Promise<void> => {
    const call = this.shownCall;
    if (call) {
      this.turnTo(call);
      this.stores.callsStore.answerCall(call);
      await when(() => !call.isCallingIncoming);
    }
  };

  endCall = (): void => {
    this.shownCall?.end();
  };

  transferCall = (): void => {
    this.navigation.navigate('CallTransfer', { transition: 'modal', callId: this.shownCall!.id });
  };

  holdCall = (): void => {
    this.ask((call) => call.hold());
    this.navigateBack();
  };

  resumeCall = () => this.ask((call) => this.stores.callsStore.switchTo(call));

  sendCallToVoicemail = () => this.ask((call) => call.sendToVoicemail());

  recordCall = () => this.ask((call) => call.toggleCallRecord());

  onMuteConferenceMember = (id: string) => this.ask((call) => call.toggleMuteConferenceParticipant(id));

  /** Race: the service refuses what is asked of a call that has ended meanwhile, which the screen shows anyway. */
  private async ask(request: (call: Call) => Promise<void>): Promise<void> {
    const call = this.shownCall;
    try {
      await (call && request(call));
    } catch (error) {
      handleApiError({ error, errorHandled: call?.hasEnded });
    }
  }

  /** Kept, so that a call that comes in between doesn't lose the user's answers. */
  feedbackOn(call: Call): CallFeedbackModel {
    const feedback = this.feedbacks.get(call) ?? new CallFeedbackModel(call, this.navigateBack);
    this.feedbacks.set(call, feedback);
    return feedback;
  }

  showJoinInfo = (): void => {
    this.conferenceJoinInfoDialogVisible = true;
  };

  onConferenceJoinInfoDialogClose = (): void => {
    this.conferenceJoinInfoDialogVisible = false;
  };

  callsOnHoldPress = (): void => this.navigation.navigate('ActiveCalls');

  /** Closes what is shown. A running call goes on, and the bar above the other screens leads back to it. */
  navigateBack = action((): void => {
    const call = this.shownCall;
    if (call?.hasEnded) {
      this.stores.callsStore.calls.delete(call.id);
      if (this.shownCall) {
        return;
      }
    }
    this.navigation.goBack();
    if (this.isFromDialpad && call?.hasEndedGracefully && call.wasConnected) {
      this.closeOpener();
    }
    this.closeOpener();
  });

  private closeOpener(): void {
    const { navigationStore } = this.stores;
    const { key, routeName } = navigationStore.getActiveRoute();
    const isOpener = !this.navigation.params.cameFromOutside && OPENERS.includes(routeName);
    if (isOpener || routeName === 'ActiveCalls') {
      navigationStore.dispatch(backAction(key));
    }
  }
}
