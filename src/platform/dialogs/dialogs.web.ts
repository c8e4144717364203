/*
 * Turns an alert into an entry of the `openDialogs` queue, and leads the chosen position back to
 * the button's `onPress`.
 */
import type { DialogButton, Dialogs } from './dialogs';
import { openDialogs } from './openDialogs';

const OK: DialogButton = { text: 'OK', style: 'cancel' };

export const dialogs: Dialogs = {
  alert(title, text, buttons = []) {
    const shown = buttons.length > 0 ? buttons : [OK];
    // Escape counts as the button that changes nothing.
    const harmless =
      shown.find((button) => button.style === 'cancel') ?? (shown.length === 1 ? shown[0] : undefined);
    // With "Yes" and "No" and no cancel style, `harmless` is undefined, and so is `onDismiss`: the
    // user has to choose.
    openDialogs.open({
      title,
      text,
      layout: 'buttons',
      entries: shown.map(({ text: label }) => ({ text: label })),
      onChosen: (index) => shown[index]?.onPress?.(),
      onDismiss: harmless && (() => harmless.onPress?.()),
    });
  },
};
