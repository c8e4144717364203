import { action, reaction } from 'mobx';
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
  /** Still drawn while the screen slides out. */
  @observed private accessor cachedCall: Call | undefined;
  private readonly isFromDialpad: boolean;
  /** Not by the call itself, as it began to ring. */
  readonly isOpenedByUser: boolean;
  /** The call that has opened the screen. Another one that rings takes the screen over. */
  private readonly firstCallId: string | undefined;
  /** A call that had ended and was still shown when the next one began to ring. */
  private interruptedCallId: string | undefined;
  private isEndedByUser = false;
  private readonly feedbacks = new Map<Call, CallFeedbackModel>();

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.isFromDialpad = navigation.params.isFromDialpad ?? false;
    this.firstCallId = navigation.params.callId;
    this.isOpenedByUser = !navigation.params.hasRung;
  }

  get renderedCall(): Call | undefined {
    return this.cachedCall ?? this.heldCall;
  }

  private get heldCall(): Call | undefined {
    return this.stores.callsStore.calls.get(this.navigation.params.callId ?? '');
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
    if (!this.heldCall) {
      this.navigation.goBack();
      return;
    }
    this.untilGone(
      reaction(
        () => this.heldCall,
        (_, former) => {
          this.interruptedCallId = former?.hasEnded && !former.wasMissed ? former.id : this.interruptedCallId;
        },
      ),
    );
    this.untilGone(
      reaction(
        () => this.heldCall?.hasEnded && (this.stores.callsStore.activeCall ?? true),
        (hasEnded, hadEnded) => hasEnded && this.giveWay(!hadEnded),
        { fireImmediately: true },
      ),
    );
  }

  /** When the call ends: shows another call that goes on. After a missed call the screen closes. */
  private giveWay(hasJustEnded: boolean): void {
    const { activeCall, ringingCalls, unansweredCall } = this.stores.callsStore;
    const call = this.heldCall!;
    const hasOpenedScreen = call.wasMissed && call.id === this.firstCallId;
    const next = hasOpenedScreen ? ringingCalls[0] : (activeCall ?? unansweredCall);
    if (next) {
      if (hasJustEnded && call.hasEndedWithError) {
        const { callEndErrorReason } = callMessages;
        this.stores.notificationsStore.addTextNotification(intl.formatMessage(callEndErrorReason));
      }
      this.navigation.setParams({ callId: next.id });
    } else if (call.wasMissed) {
      const interrupted = this.stores.callsStore.calls.get(this.interruptedCallId ?? '');
      interrupted ? this.navigation.setParams({ callId: interrupted.id }) : this.leave(!this.isEndedByUser);
    }
  }

  handleHardwareBackPress = (): boolean => {
    this.navigateBack();
    return true;
  };

  answerCall = (): void => {
    if (this.heldCall) {
      this.stores.callsStore.answerCall(this.heldCall);
    }
  };

  endCall = (): void => {
    this.isEndedByUser = true;
    this.heldCall?.end();
    this.isEndedByUser = false;
  };

  transferCall = (): void => {
    this.navigation.navigate('CallTransfer', { transition: 'modal', callId: this.heldCall!.id });
  };

  holdCall = (): void => {
    this.renderedCall?.hold().catch((error) => handleApiError({ error }));
    this.navigateBack();
  };

  resumeCall = (): void => {
    this.stores.callsStore.switchTo(this.renderedCall!).catch((error) => handleApiError({ error }));
  };

  sendCallToVoicemail = async (): Promise<void> => {
    try {
      await this.renderedCall?.sendToVoicemail();
    } catch (error) {
      handleApiError({ error });
    }
  };

  recordCall = async (): Promise<void> => {
    try {
      await this.renderedCall?.toggleCallRecord();
    } catch (error) {
      handleApiError({ error });
    }
  };

  onMuteConferenceMember = async (id: string): Promise<void> => {
    try {
      await this.heldCall?.toggleMuteConferenceParticipant(id);
    } catch (error) {
      handleApiError({ error });
    }
  };

  /** Kept, so that a call that comes in between doesn't lose the user's answers. */
  feedbackOn(call: Call): CallFeedbackModel {
    const feedback = this.feedbacks.get(call) ?? new CallFeedbackModel(call, this.navigateBack);
    this.feedbacks.set(call, feedback);
    return feedback;
  }

  /** The next call was answered while the user was saying what was wrong with the last one. */
  private findUnfinishedFeedback(): CallFeedbackModel | undefined {
    return [...this.feedbacks.values()].find(({ optionsLoaded }) => optionsLoaded);
  }

  showJoinInfo = (): void => {
    this.conferenceJoinInfoDialogVisible = true;
  };

  onConferenceJoinInfoDialogClose = (): void => {
    this.conferenceJoinInfoDialogVisible = false;
  };

  callsOnHoldPress = (): void => this.navigation.navigate('ActiveCalls');

  /** Closes the screen. A running call goes on, and the bar above the other screens leads back to it. */
  navigateBack = action((): void => {
    const call = this.heldCall;
    if (call?.hasEnded) {
      this.feedbacks.delete(call);
      const unfinished = this.findUnfinishedFeedback();
      if (unfinished) {
        this.navigation.setParams({ callId: unfinished.call.id });
        return;
      }
    }
    this.leave();
    if (!call) {
      return;
    }
    if (this.isFromDialpad && call.hasEndedGracefully && call.wasConnected) {
      this.closeOpener();
    }
    this.closeOpener();
  });

  @action private leave(isByItself = false): void {
    this.cachedCall ??= this.heldCall;
    isByItself ? this.navigation.closeByItself() : this.navigation.goBack();
  }

  private closeOpener(): void {
    const { navigationStore } = this.stores;
    const { key, routeName } = navigationStore.getActiveRoute();
    const isOpener = !this.navigation.params.isOverForm && OPENERS.includes(routeName);
    if (isOpener || routeName === 'ActiveCalls') {
      navigationStore.dispatch(backAction(key));
    }
  }
}
