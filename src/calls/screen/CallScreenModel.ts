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

/** What leads to a call has no use once the call is over or put aside. */
const OPENERS = ['CreateCall', 'DialPad', 'ActiveCalls'];

/** Shows one call in whatever state it is; the call itself lives in the calls store. */
export class CallScreenModel extends NavigatingScreenModel {
  @observed accessor conferenceJoinInfoDialogVisible = false;
  /** Goes on being shown while the screen leaves. */
  @observed private accessor cachedCall: Call | undefined;
  private readonly isFromDialpad: boolean;
  /** Another one that rings takes the screen over. */
  private readonly firstCallId: string | undefined;
  /** One that is over and was still shown when the next one began to ring. */
  private interruptedCallId: string | undefined;
  private feedback: CallFeedbackModel | undefined;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.isFromDialpad = navigation.params.isFromDialpad ?? false;
    this.firstCallId = navigation.params.callId;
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

  /** A guest has nobody to whom a call could be handed on. */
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

  /** A call that is over leaves the screen to the one that goes on, and a caller who has given up leaves nothing. */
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
      interrupted ? this.navigation.setParams({ callId: interrupted.id }) : this.leave();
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

  endCall = (): void => this.heldCall?.end();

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

  /** Holds what the user has answered so far, also while somebody else calls. */
  feedbackOn(call: Call): CallFeedbackModel {
    if (this.feedback?.call !== call) {
      this.feedback = new CallFeedbackModel(call, this.navigateBack);
    }
    return this.feedback;
  }

  showJoinInfo = (): void => {
    this.conferenceJoinInfoDialogVisible = true;
  };

  onConferenceJoinInfoDialogClose = (): void => {
    this.conferenceJoinInfoDialogVisible = false;
  };

  callsOnHoldPress = (): void => this.navigation.navigate('ActiveCalls');

  /** Leaves a call that goes on to the bar above the other screens, and forgets one that has ended. */
  navigateBack = action((): void => {
    const call = this.heldCall;
    this.leave();
    if (!call) {
      return;
    }
    if (this.isFromDialpad && call.hasEndedGracefully && call.wasConnected) {
      this.closeOpener();
    }
    this.closeOpener();
  });

  @action private leave(): void {
    this.cachedCall ??= this.heldCall;
    this.navigation.goBack();
  }

  private closeOpener(): void {
    const { navigationStore } = this.stores;
    const { key, routeName } = navigationStore.getActiveRoute();
    if (OPENERS.includes(routeName)) {
      navigationStore.dispatch(backAction(key));
    }
  }
}
