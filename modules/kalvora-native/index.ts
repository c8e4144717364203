import { type NativeModule, requireOptionalNativeModule } from 'expo';

declare class KalvoraNative extends NativeModule<{
  BackgroundTimerCallback(): void;
  /** The user has swiped the app away, while a call rings or goes on. */
  SwipedAway(): void;
  /** Another app has taken the camera from a call, or the call has it back. */
  CameraChange(event: { isOn: boolean }): void;
  /** A phone call or another app has taken the microphone from a recording that has begun since there is a listener. */
  MicrophoneTaken(): void;
}> {
  /** An ordinary phone call was taken. One that only rings doesn't count. */
  readonly isInPhoneCall: boolean;
  /** The user wants to hear and feel nothing. */
  readonly isOnSilent: boolean;
  /** Names the running process: the same text until the process ends. */
  getProcessMark(): Promise<string>;
  /** Raises "BackgroundTimerCallback" once. There is one timer: starting it again replaces it. */
  startBackgroundTimer(milliseconds: number): Promise<void>;
  stopBackgroundTimer(): Promise<void>;
  /**
   * Keeps a call going when the app is out of sight: JavaScript's timers, microphone and camera. Fails when it already
   * is, where only the timers go on. Starting it again also takes devices that the user has allowed meanwhile.
   */
  startCallService(): Promise<void>;
  stopCallService(): Promise<void>;
  readOlderStorage(key: string): Promise<string | null>;
  removeFromOlderStorage(keys: string[]): Promise<void>;
  /** Two letters, or an empty text without a mobile network. */
  getNetworkCountry(): Promise<string | null>;
  /** Needs the CALL_PHONE permission. */
  makeDirectCall(number: string): Promise<void>;
  /** The address book's lasting name for each entry, by the entry's id. */
  getContactLookupKeys(contactIds: string[]): Promise<Record<string, string>>;
  /** Removes the number from the app's icon. Yields whether the launcher shows numbers. */
  clearBadge(): Promise<boolean>;
  resetKeyboardInput(viewHandle: number): Promise<void>;
  /** Does nothing while no screen reader is on. */
  focusScreenReader(viewHandle: number): Promise<void>;
}

declare class KalvoraBackgroundTask extends NativeModule {
  /** Lets the app go on for a while when it is out of sight. There is one task: beginning it again changes nothing. */
  begin(): Promise<void>;
  end(): Promise<void>;
}

declare class KalvoraAudio extends NativeModule<{
  /** A phone call that rings, or another app, has taken the sound of this one, and the microphone. */
  SoundTaken(): void;
}> {}

/** The app's own native code on Android; elsewhere there is none. */
export const kalvoraNative = requireOptionalNativeModule<KalvoraNative>('KalvoraNative');

/** The same on iOS. */
export const kalvoraBackgroundTask =
  requireOptionalNativeModule<KalvoraBackgroundTask>('KalvoraBackgroundTask');
export const kalvoraAudio = requireOptionalNativeModule<KalvoraAudio>('KalvoraAudio');
