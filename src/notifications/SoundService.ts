/** Lets only one recording play at a time. */
class Sounds {
  private interruptibleSoundCallbacks: readonly (() => void)[] = [];

  /** Stops the others; called before a recording plays. */
  playInterruptibleSound(stop: () => void): void {
    for (const stopOther of this.interruptibleSoundCallbacks) {
      stopOther();
    }
    this.interruptibleSoundCallbacks = [...this.interruptibleSoundCallbacks, stop];
  }

  removeInterruptibleSoundCallback(stop: () => void): void {
    this.interruptibleSoundCallbacks = this.interruptibleSoundCallbacks.filter(
      (callback) => callback !== stop,
    );
  }
}

export const SoundService = new Sounds();
