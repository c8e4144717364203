import { createCustomError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { intl } from '../../app/language/intl';
import { permissions } from '../../app/permissions/permissions';
import { callMedia } from '../../platform/calls/callMedia';
import { cameraMessages } from './texts';

/**
 * All that was captured for one call. Whoever needs the microphone or the camera for a call opens them here, and
 * once the call has ended nothing that is open is left, nor anything that opens late.
 */
export class CapturedStreams {
  private readonly open = new Set<MediaStream>();
  private isClosed = false;

  /**
   * Without the camera, when the user refuses it or it can't be opened, there is sound alone, and the user is told.
   * Fails as cancelled when the call ends meanwhile.
   */
  async capture(wanted: { video: boolean }): Promise<MediaStream> {
    this.throwIfClosed();
    await permissions.checkMicrophonePermission();
    const video = wanted.video && (await mayUseCamera());
    const stream = await callMedia.capture({ video }).catch((error) => {
      if (!video) {
        throw error;
      }
      return callMedia.capture({ video: false });
    });
    this.open.add(stream);
    if (this.isClosed) {
      this.close();
    }
    this.throwIfClosed();
    if (video && !stream.getVideoTracks().length) {
      deferredAlert(
        intl.formatMessage(cameraMessages.unavailable),
        intl.formatMessage(cameraMessages.soundGoesOn),
      );
    }
    return stream;
  }

  private throwIfClosed(): void {
    if (this.isClosed) {
      throw createCustomError({ cancelled: true });
    }
  }

  release(stream: MediaStream | undefined): void {
    if (stream) {
      callMedia.release(stream);
      this.open.delete(stream);
    }
  }

  close(): void {
    this.isClosed = true;
    for (const stream of this.open) {
      this.release(stream);
    }
  }
}

const mayUseCamera = () =>
  permissions.checkCameraPermission().then(
    () => true,
    () => false,
  );
