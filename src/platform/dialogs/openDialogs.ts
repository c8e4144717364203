import type { Picture } from '../../ui/images/Picture';

interface DialogEntry {
  text: string;
  icon?: Picture | undefined;
}

/** A dialog that the app draws itself, where the system offers none: see the UI kit's `SystemDialogs`. */
export interface OpenDialog {
  title?: string | undefined;
  text?: string | undefined;
  /** A list stands one under the other, the buttons of a question side by side. */
  layout: 'list' | 'buttons';
  entries: DialogEntry[];
  onChosen(index: number): void;
  /** Missing when only a choice closes the dialog. */
  onDismiss?: (() => void) | undefined;
}

let dialogs: readonly OpenDialog[] = [];
const listeners = new Set<() => void>();

function change(next: readonly OpenDialog[]): void {
  dialogs = next;
  for (const listener of listeners) {
    listener();
  }
}

/** The dialogs that wait for an answer. The user sees the first. */
export const openDialogs = {
  get: () => dialogs,
  open: (dialog: OpenDialog) => change([...dialogs, dialog]),
  close: (dialog: OpenDialog) => change(dialogs.filter((each) => each !== dialog)),
  onChange(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
