let focused: unknown;

/** As if the user had pressed it last. */
export function setFocused(view: unknown): void {
  focused = view;
}

export function followFocus(): void {}
export const getFocused = (): unknown => focused;
export const moveFocus = jest.fn((view: unknown): boolean => !!view);
export const hasFocus = (): boolean => false;
export function nameScreen(): void {}
