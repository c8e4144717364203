import type { PhoneVibration } from './vibration';

let repetition: ReturnType<typeof setInterval> | undefined;

export const vibration: PhoneVibration = {
  start(pattern, isRepeated = false) {
    clearInterval(repetition);
    // A browser's pattern begins with a vibration.
    const vibrate = () => navigator.vibrate?.([0, ...pattern]);
    vibrate();
    if (isRepeated) {
      repetition = setInterval(
        vibrate,
        pattern.reduce((sum, milliseconds) => sum + milliseconds, 0),
      );
    }
  },
  stop() {
    clearInterval(repetition);
    navigator.vibrate?.(0);
  },
};
