import type { Picture } from '../../ui/images/Picture';

interface DialogEntry {
  text: string;
  icon?: Picture | undefined;
}

/** A dialog that the app draws itself where the system has none: see `SystemDialogs` in the UI kit. */
export interface OpenDialog {
  title?: string | undefined;
  text?: string | undefined;
  /** A list has its entries one below the other, a question its buttons side by side. */
  layout: 'list' | 'buttons';
  entries: DialogEntry[];
  onChosen(index: number): void;
  /** Undefined when the user has to choose an entry. */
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

/** A queue of dialogs; the first one is shown. */
export const openDialogs = {
  get: () => dialogs,
  open: (dialog: OpenDialog) => change([...dialogs, dialog]),
  close: (dialog: OpenDialog) => change(dialogs.filter((each) => each !== dialog)),
  onChange(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
