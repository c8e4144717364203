import type { Addr } from 'core-client';
import { action, observe } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import { onBackButton } from '../../platform/device/backButton';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { backAction } from '../../shell/navigation/navigationActions';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { Call } from '../call/Call';
import { type ConferenceMemberRow, getMappedConferenceMembers } from './conferenceMembers';

/** What leads to a call has no use once the call is over or put aside. */
const OPENERS = ['CreateCall', 'DialPad', 'ActiveCalls'];

/** Shows the call with one other side in whatever state it is; the call itself lives in the calls store. */
export class CallScreenModel extends NavigatingScreenModel {
  @observed accessor conferenceJoinInfoDialogVisible = false;
  /** Goes on being shown while the screen leaves. */
  @observed private accessor cachedCall: Call | undefined;
  private readonly isFromDialpad: boolean;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.isFromDialpad = navigation.params.isFromDialpad ?? false;
  }

  /** Another call that rings takes the screen over. */
  get recipientJid(): Addr {
    return this.navigation.params.recipientJid ?? '';
  }

  get renderedCall(): Call | undefined {
    return this.cachedCall ?? this.heldCall;
  }

  private get heldCall(): Call | undefined {
    return this.stores.callsStore.getCallByJid(this.recipientJid);
  }

  /** Beside the one that is shown. */
  get otherCallsOnHold(): number {
    return this.stores.callsStore.callsOnHold.filter((call) => call !== this.renderedCall).length;
  }

  get conferenceMembers(): ConferenceMemberRow[] {
    return getMappedConferenceMembers(this.renderedCall?.conferenceMembers ?? []);
  }

  protected override onShown(): void {
    this.untilGone(onBackButton(this.handleHardwareBackPress));
    const call = this.heldCall;
    if (!call) {
      this.navigation.goBack();
      return;
    }
    this.untilGone(
      observe(this.stores.callsStore.ringingCallJids, ({ name, type }) => {
        if (type === 'delete' && name === this.recipientJid && call.isCallingIncoming) {
          // By then the call has ended.
          setTimeout(() => name === this.recipientJid && this.navigateBack(), 1);
        }
      }),
    );
  }

  handleHardwareBackPress = (): boolean => {
    this.navigateBack();
    return true;
  };

  answerCall = (): void => {
    this.stores.callsStore.answerCall(this.recipientJid);
  };

  endCall = (): void => this.stores.callsStore.endCall(this.recipientJid);

  transferCall = (): void => {
    this.navigation.navigate('CallTransfer', { transition: 'modal', recipientJid: this.recipientJid });
  };

  holdCall = (): void => {
    this.renderedCall?.hold().catch((error) => handleApiError({ error }));
    this.navigateBack();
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
    this.cachedCall ??= call;
    this.navigation.goBack();
    if (!call) {
      return;
    }
    if (call.hasEnded) {
      if (this.isFromDialpad && call.hasEndedGracefully && call.wasConnected) {
        this.closeOpener();
      }
      this.stores.callsStore.removeCall(call.jid);
    }
    this.closeOpener();
  });

  private closeOpener(): void {
    const { navigationStore } = this.stores;
    const { key, routeName } = navigationStore.getActiveRoute();
    if (OPENERS.includes(routeName)) {
      navigationStore.dispatch(backAction(key));
    }
  }
}
