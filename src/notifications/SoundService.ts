/*
 * Plays short notification sounds from players opened in advance, and keeps a separate list of
 * callbacks that stop recordings. The sounds need init first, since playing looks up a player by
 * name and stays silent if there is none. Opening is asynchronous, so destroy and repeated opening
 * are reconciled when a player arrives.
 */
import { openSound, type Sound } from '../platform/media/sound';

const SOUNDS = {
  message: require('../../assets/sounds/click_18.wav'),
  outgoingMessage: require('../../assets/sounds/click_16.wav'),
  suggestedConversation: require('../../assets/sounds/tadah_18.wav'),
  unassignedConversation: require('../../assets/sounds/tadah_16.wav'),
};
type SoundName = keyof typeof SOUNDS;

/** Plays the sounds of notifications, and lets only one recording play at a time. */
class Sounds {
  private readonly players = new Map<SoundName, Sound>();
  private interruptibleSoundCallbacks: readonly (() => void)[] = [];
  private isReady = false;

  init(): void {
    this.isReady = true;
    for (const name of Object.keys(SOUNDS) as SoundName[]) {
      this.prepare(name);
    }
  }

  destroy(): void {
    this.isReady = false;
    for (const player of this.players.values()) {
      player.release();
    }
    this.players.clear();
  }

  playMessageNotificationSound(): void {
    this.playSoundOnce('message');
  }

  playOutgoingMessageSound(): void {
    this.playSoundOnce('outgoingMessage');
  }

  playSuggestedConversationSound(): void {
    this.playSoundOnce('suggestedConversation');
  }

  playUnassignedConversationSound(): void {
    this.playSoundOnce('unassignedConversation');
  }

  /** Stops the others; called before a recording plays. */
  playInterruptibleSound(stop: () => void): void {
    // A callback may remove itself while this runs: removal assigns a new array, so the loop still
    // reaches every entry of the old one.
    for (const stopOther of this.interruptibleSoundCallbacks) {
      stopOther();
    }
    this.interruptibleSoundCallbacks = [...this.interruptibleSoundCallbacks, stop];
  }

  removeInterruptibleSoundCallback(stop: () => void): void {
    // Compares by identity, so callers must pass the very function they registered.
    this.interruptibleSoundCallbacks = this.interruptibleSoundCallbacks.filter(
      (callback) => callback !== stop,
    );
  }

  private async prepare(name: SoundName): Promise<void> {
    const player = await openSound(SOUNDS[name]).catch(console.error);
    // The player may arrive after destroy, or after another opening has filled the name. It is
    // released then, as nothing else would hold it.
    if (player && (!this.isReady || this.players.has(name))) {
      player.release();
    } else if (player) {
      this.players.set(name, player);
    }
  }

  /** From its start, also while it still plays. */
  private playSoundOnce(name: SoundName): void {
    const player = this.players.get(name);
    player?.setPosition(0);
    player?.play((success) => {
      // After destroy the map no longer holds this player, so it isn't released twice.
      if (!success && player === this.players.get(name)) {
        // What has failed is opened anew for the next time.
        player.release();
        // Without this, prepare would find the name taken and release the new player.
        this.players.delete(name);
        this.prepare(name);
      }
    });
  }
}

export const SoundService = new Sounds();
