import {
  AccessibilityInfo,
  findNodeHandle,
  type GestureResponderEvent,
  type HostInstance,
  Platform,
} from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { getFocusedField } from './focusedField';

/** The system moves the focus itself when a screen or a dialog comes or goes. It has to be done with that. */
const SYSTEM_MOVES_MS = 500;

let lastPressed: HostInstance | undefined;
let moving: ReturnType<typeof setTimeout> | undefined;

/** Phones don't tell where their screen reader is: it is where something was pressed last. */
export function followFocus({ currentTarget }: GestureResponderEvent): void {
  lastPressed = typeof currentTarget === 'object' ? currentTarget : undefined;
}

/** What has the focus of the keyboard or the screen reader. */
export const getFocused = (): HostInstance | undefined => lastPressed;

/** Leads a screen reader or a keyboard there, if the focus has gone with what had it. Yields whether it can be there. */
export function moveFocus(view: HostInstance | null | undefined): boolean {
  if (!view?.isConnected) {
    return false;
  }
  lastPressed = view;
  clearTimeout(moving);
  moving = setTimeout(() => {
    if (view.isConnected && !getFocusedField()) {
      focusScreenReader(view);
    }
  }, SYSTEM_MOVES_MS);
  return true;
}

/** Does nothing while none is on. */
function focusScreenReader(view: HostInstance): void {
  if (Platform.OS === 'ios') {
    AccessibilityInfo.sendAccessibilityEvent(view, 'focus');
    return;
  }
  // React Native only tells Android's screen reader of a keyboard's focus, which it doesn't always follow.
  const handle = findNodeHandle(view);
  if (handle) {
    kalvoraNative?.focusScreenReader(handle).catch(console.error);
  }
}

/** Whether the keyboard is there, or in it. Phones don't tell. */
export const hasFocus = (_view: HostInstance | null): boolean => false;

/** For the browser, which shows it in its own window. */
export function nameScreen(_title: string): void {}
