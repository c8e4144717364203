import { reaction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { tellFailure } from '../../app/errors/tellFailure';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { permissions } from '../../app/permissions/permissions';
import { observed } from '../../app/state/model';
import { pickFile } from '../../platform/media/filePicker';
import { photoPicker } from '../../platform/media/photoPicker';
import { recorder } from '../../platform/media/recorder';
import { files, type LocalFile } from '../../platform/storage/files';
import { isGranted } from './isGranted';
import { MentionInputModel } from './MentionInputModel';
import { CAMERA_PICTURE } from './PhotoGalleryModel';
import { composerMessages } from './texts';

/** Ten megabytes. A file of exactly this size is refused, too. */
export const MAX_FILE_SIZE = 10_485_760;

/** Since the app was started. */
let recordingsMade = 0;

/** What the composer tells the screen that owns it. */
export interface MessageInputListener {
  /** The whole text, after each change that the user has made. */
  onChange?: ((text: string) => void) | undefined;
  onFileSelected?: ((uri: string, name: string, type: string) => void) | undefined;
}

/**
 * What the user writes in a conversation, and how it is to be sent. The screen that owns the composer reads it when
 * "Send" is pressed, and empties it.
 */
export class MessageInputModel extends MentionInputModel {
  /** The conversation has no other channel than SMS. */
  @observed accessor smsOnly = false;
  /** File name of the voice message that is being recorded; empty while there is none. */
  @observed private accessor recordingName = '';
  /** Seconds. */
  @observed accessor recordVoiceTime = 0;
  /** A call or another app has taken the microphone. What was recorded until then can be sent. */
  @observed accessor isRecordingInterrupted = false;
  listener: MessageInputListener = {};

  private recordVoiceTimer: ReturnType<typeof setInterval> | undefined = undefined;
  private recordingSince = 0;
  /** The recording, once it has ended. */
  private recorded: Promise<LocalFile> | undefined = undefined;

  get noteActive(): boolean {
    return this.draft.noteActive;
  }

  get smsActive(): boolean {
    return this.smsOnly || this.draft.smsActive;
  }

  get galleryOpened(): boolean {
    return this.draft.galleryOpened;
  }

  get recordVoiceActive(): boolean {
    return this.recordingName !== '';
  }

  protected override onShown(): void {
    this.takeLostPhoto();
    this.untilGone(
      reaction(
        () => this.recordVoiceActive && this.stores.callsStore.isCallHere,
        // Nothing of the call may get into the recording.
        (isDisturbed) => isDisturbed && this.onRecordingInterrupted(),
      ),
    );
    this.untilGone(() => {
      if (this.recordVoiceActive) {
        this.onRecordVoiceCancelClick();
      }
    });
  }

  protected override onTyped(text: string): void {
    this.listener.onChange?.(text);
  }

  appendText(added: string): void {
    const text = this.text ? `${this.text} ${added}` : added;
    this.replaceText({ text, references: this.references });
    this.listener.onChange?.(text);
  }

  onNoteClick = (): void => {
    this.draft.noteActive = !this.noteActive;
  };

  onSmsClick = (): void => {
    if (!this.smsOnly) {
      this.draft.smsActive = !this.draft.smsActive;
    }
  };

  // Photos and files

  onGalleryIconClick = async (): Promise<void> => {
    if (this.galleryOpened || (await isGranted(permissions.checkReadStoragePermission()))) {
      this.draft.galleryOpened = !this.galleryOpened;
      if (this.galleryOpened) {
        this.field?.blur();
      }
    }
  };

  closeGallery = (): void => {
    this.draft.galleryOpened = false;
  };

  onPhotoPicking = (isOpen: boolean): void => {
    this.draft.isPhotoAwaited = isOpen;
  };

  /** Android may end the app while its camera is open. The photo then comes with the next start. */
  private async takeLostPhoto(): Promise<void> {
    if (!this.draft.isPhotoAwaited) {
      return;
    }
    this.onPhotoPicking(false);
    try {
      const photo = await photoPicker.getLostPhoto();
      if (photo) {
        this.onPhotoSelected({ ...photo, name: photo.name || CAMERA_PICTURE });
      }
    } catch (error) {
      handleApiError({ error });
    }
  }

  onPhotoSelected = (photo: LocalFile): void => {
    this.takeFile(photo);
    this.closeGallery();
  };

  onFileIconClick = async (): Promise<void> => {
    try {
      const file = await pickFile();
      if (file) {
        await this.takeFile(file);
      }
    } catch (error) {
      handleApiError({ error });
    }
  };

  /** Passes a file on unless it is too large. Fallback: the service checks the size when the phone doesn't know it. */
  private async takeFile({ uri, name, type, size }: LocalFile): Promise<void> {
    if ((size || (await getSize(uri))) >= MAX_FILE_SIZE) {
      deferredAlert(
        intl.formatMessage(commonMessages.errorTitle),
        intl.formatMessage(commonMessages.fileTooLargeError, { filename: name }),
      );
    } else {
      this.listener.onFileSelected?.(uri, name, type);
    }
  }

  // Voice messages

  onRecordVoiceClick = async (): Promise<void> => {
    if (this.recordVoiceActive) {
      return;
    }
    if (this.stores.callsStore.isCallHere) {
      handleApiError({ message: intl.formatMessage(composerMessages.recordingDuringCall) });
      return;
    }
    if (!(await isGranted(permissions.checkMicrophonePermission()))) {
      return;
    }
    recordingsMade += 1;
    const name = `voice_${recordingsMade}`;
    this.recordVoiceTime = 0;
    this.recordingName = name;
    this.recorded = undefined;
    this.isRecordingInterrupted = false;
    this.recordingSince = Date.now();
    try {
      await recorder.start(name, this.onRecordingInterrupted);
    } catch (error) {
      if (name === this.recordingName) {
        this.closeRecordingBar();
        tellFailure(error, intl.formatMessage(composerMessages.recordingFailed));
      }
      return;
    }
    // Race: the user may have cancelled while the microphone was being opened.
    if (name === this.recordingName && !this.recorded) {
      this.recordVoiceTimer = setInterval(this.showRecordingTime, 1000);
    }
  };

  /** Not counted by the timer, which stands still while an Android phone is locked. */
  private showRecordingTime = (): void => {
    this.recordVoiceTime = Math.round((Date.now() - this.recordingSince) / 1000);
  };

  private onRecordingInterrupted = (): void => {
    this.showRecordingTime();
    this.isRecordingInterrupted = true;
    // A failure is told to those who send it.
    this.endRecording().catch(() => {});
  };

  onRecordVoiceSendClick = async (): Promise<void> => {
    this.closeRecordingBar();
    try {
      await this.takeFile(await this.endRecording());
    } catch (error) {
      tellFailure(error, intl.formatMessage(composerMessages.recordingFailed));
    }
  };

  onRecordVoiceCancelClick = async (): Promise<void> => {
    this.closeRecordingBar();
    try {
      const { uri } = await this.endRecording();
      await files.remove(uri);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  };

  private endRecording(): Promise<LocalFile> {
    clearInterval(this.recordVoiceTimer);
    this.recorded ??= recorder.stop();
    return this.recorded;
  }

  private closeRecordingBar(): void {
    clearInterval(this.recordVoiceTimer);
    this.recordingName = '';
  }
}

/** 0 when it is unknown. */
function getSize(uri: string): Promise<number> {
  return files.getSize(uri).catch((error) => {
    handleApiError({ error, errorHandled: true });
    return 0;
  });
}
