import { runInAction } from 'mobx';
import { handleApiError } from '../../../app/errors/apiErrors';
import { commonMessages } from '../../../app/language/commonMessages';
import { intl } from '../../../app/language/intl';
import { ScreenModel } from '../../../app/ScreenModel';
import { getCoreClient } from '../../../app/session/coreClient';
import { observed } from '../../../app/state/model';
import { showActionSheet } from '../../../ui/dialogs/showActionSheet';
import { GreetingPlayer } from './GreetingPlayer';
import { GreetingPrompt } from './GreetingPrompt';
import { voicemailMessages as texts } from './texts';

export class VoicemailScreenModel extends ScreenModel {
  @observed accessor isLoading = true;
  @observed accessor greetingVoicemail: GreetingPrompt | undefined;
  @observed accessor recordVoicemailDialogVisible = false;
  readonly player = new GreetingPlayer();
  private isAskingForCall = false;

  protected override onShown(): void {
    this.untilGone(() => this.player.release());
    this.loadGreeting();
  }

  showOptions = (): void =>
    showActionSheet([
      { text: intl.formatMessage(texts.listenGreeting), callback: this.listenVoicemailPress },
      { text: intl.formatMessage(texts.recordGreeting), callback: this.recordVoicemailPress },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);

  listenVoicemailPress = (): Promise<void> => this.player.open(this.messageUrl);

  startVoicemailPlaying = (): Promise<void> => this.player.startVoicemailPlaying(this.messageUrl);

  recordVoicemailPress = (): void => {
    this.recordVoicemailDialogVisible = true;
  };

  closeRecordVoicemailDialog = (): void => {
    this.recordVoicemailDialogVisible = false;
  };

  /** The service calls, and the user speaks the greeting on that call. */
  callMePress = async (): Promise<void> => {
    if (this.isAskingForCall) {
      return;
    }
    this.isAskingForCall = true;
    try {
      const { Call } = await getCoreClient();
      await Call.makeCallBackCall(this.stores.userStore.jid, this.greetingVoicemail?.recordPath ?? '');
      this.closeRecordVoicemailDialog();
    } catch (error) {
      handleApiError({ error });
    }
    this.isAskingForCall = false;
  };

  private get messageUrl(): string {
    return this.greetingVoicemail?.messageUrl ?? '';
  }

  private async loadGreeting(): Promise<void> {
    try {
      const { VoiceApp } = await getCoreClient();
      const greeting = GreetingPrompt.deserialize(await VoiceApp.getUserGreetingVoicemail());
      runInAction(() => {
        this.greetingVoicemail = greeting;
        this.isLoading = false;
      });
    } catch (error) {
      this.isLoading = false;
      handleApiError({ error, message: intl.formatMessage(commonMessages.requestError) });
    }
  }
}
