import { createCustomError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { intl } from '../../app/language/intl';
import { permissions } from '../../app/permissions/permissions';
import { callMedia } from '../../platform/calls/callMedia';
import { cameraMessages } from './texts';

/**
 * Owns the microphone and camera streams of one call. When the call ends all of them are closed. Race: so is a stream
 * that is still being opened by then.
 */
export class CapturedStreams {
  private readonly open = new Set<MediaStream>();
  private isClosed = false;

  /**
   * Fallback: without permission for the camera, or when it can't be opened, there is sound alone, and an alert says so.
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
