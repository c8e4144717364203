import { createCustomError } from '../../app/errors/apiErrors';
import { permissions } from '../../app/permissions/permissions';
import { callMedia } from '../../platform/calls/callMedia';

/**
 * All that was captured for one call. Whoever needs the microphone or the camera for a call opens them here, and
 * once the call has ended nothing that is open is left, nor anything that opens late.
 */
export class CapturedStreams {
  private readonly open = new Set<MediaStream>();
  private isClosed = false;

  /** Fails as cancelled when the call ends meanwhile. */
  async capture(wanted: { video: boolean }): Promise<MediaStream> {
    this.throwIfClosed();
    await permissions.checkMicrophonePermission();
    if (wanted.video) {
      await permissions.checkCameraPermission();
    }
    const stream = await callMedia.capture(wanted);
    this.open.add(stream);
    if (this.isClosed) {
      this.close();
    }
    this.throwIfClosed();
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
