/*
 * Loads the greeting when its screen appears and carries out what the user picks: listening
 * through the player, or asking for a call on which a new one is recorded. The address of the
 * sound and the record path come from the loaded greeting, so both actions need the load to have
 * finished. A call pauses the player, and leaving the screen releases its sound.
 */
import { reaction, runInAction } from 'mobx';
import { handleApiError } from '../../../app/errors/apiErrors';
import { commonMessages } from '../../../app/language/commonMessages';
import { intl } from '../../../app/language/intl';
import { ScreenModel } from '../../../app/ScreenModel';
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

  protected override onShown(): void {
    // Acts when isCallHere turns true; the end of the call doesn't resume the greeting.
    this.untilGone(
      reaction(
        () => this.stores.callsStore.isCallHere,
        (isDisturbed) => isDisturbed && this.player.pauseVoicemailPlaying(),
      ),
    );
    // Also drops a sound that is still being opened, which would otherwise start after the screen
    // is gone.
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
    try {
      const { userStore } = this.stores;
      await userStore.ask(({ Call }) =>
        Call.makeCallBackCall(userStore.jid, this.greetingVoicemail?.recordPath ?? ''),
      );
      // Reached only when the request succeeded; after an error the dialog stays open for another
      // try.
      this.closeRecordVoicemailDialog();
    } catch (error) {
      handleApiError({ error });
    }
  };

  private get messageUrl(): string {
    return this.greetingVoicemail?.messageUrl ?? '';
  }

  private async loadGreeting(): Promise<void> {
    try {
      const record = await this.stores.userStore.ask(({ VoiceApp }) => VoiceApp.getUserGreetingVoicemail());
      // A missing record takes the same path as a failed request.
      if (!record) {
        throw new Error('');
      }
      // Both change together, so no observer sees a loaded page without its greeting.
      runInAction(() => {
        this.greetingVoicemail = GreetingPrompt.deserialize(record);
        this.isLoading = false;
      });
    } catch (error) {
      this.isLoading = false;
      handleApiError({ error, message: intl.formatMessage(commonMessages.requestError) });
    }
  }
}
