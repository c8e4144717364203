export function followFocus(): void {}
export const getFocused = (): undefined => undefined;
export const moveFocus = (): boolean => false;
export const hasFocus = (): boolean => false;
export function nameScreen(): void {}
