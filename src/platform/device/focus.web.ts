import type { HostInstance } from 'react-native';

const APP_NAME = document.title;

export function followFocus(): void {}

export const getFocused = (): HostInstance | undefined =>
  (document.activeElement as unknown as HostInstance | null) ?? undefined;

export function moveFocus(view: HostInstance | null | undefined): boolean {
  const { activeElement, body } = document;
  // What is covered keeps the focus until the browser draws the page.
  if (activeElement && activeElement !== body && activeElement.getClientRects().length > 0) {
    return true;
  }
  const element = view as unknown as HTMLElement | null | undefined;
  if (!element?.isConnected || element === body) {
    return false;
  }
  if (element.matches('h1')) {
    // It is read out, but is no stop for the Tab key.
    element.tabIndex = -1;
    element.style.outline = 'none';
  }
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

export const hasFocus = (view: HostInstance | null): boolean =>
  !!(view as unknown as HTMLElement | null)?.contains(document.activeElement);

export function nameScreen(title: string): void {
  document.title = title ? `${title} – ${APP_NAME}` : APP_NAME;
}
