import { useRef, useState, useSyncExternalStore } from 'react';
import { type OpenDialog, openDialogs } from '../../platform/dialogs/openDialogs';
import { PictureView } from '../images/Picture';
import { BottomSheetOption } from './BottomSheetOption';
import { ModalDialog } from './ModalDialog';

/** Draws the alerts and lists that the system doesn't offer. It is used once, as the app's last component. */
export function SystemDialogs() {
  const [dialog] = useSyncExternalStore(openDialogs.onChange, openDialogs.get);
  // The answered dialog has to disappear before the next one can be shown.
  const [shown, setShown] = useState<OpenDialog>();
  const chosen = useRef<() => void>(undefined);
  if (dialog && !shown) {
    setShown(dialog);
  }
  if (!shown) {
    return null;
  }

  const { title, text, layout, entries, onChosen, onDismiss } = shown;
  const answer = (act: () => void) => {
    if (!openDialogs.get().includes(shown)) {
      // Duplicate: a second tap, which may also land beside it, while the dialog moves out.
      return;
    }
    openDialogs.close(shown);
    // Only after the dialog is gone: a field that gets the focus before would have no keyboard on Android, and lose it
    // in the browser.
    chosen.current = act;
  };
  return (
    <ModalDialog
      isSystem
      name="system"
      visible={shown === dialog}
      title={title}
      body={text}
      buttons={
        layout === 'buttons'
          ? entries.map((entry, id) => ({ id, text: entry.text, callback: () => answer(() => onChosen(id)) }))
          : undefined
      }
      bottomSheetOptions={
        layout === 'list'
          ? entries.map((entry, index) => (
              <BottomSheetOption
                // biome-ignore lint/suspicious/noArrayIndexKey: two entries may have the same text, and none moves
                key={index}
                text={entry.text}
                image={entry.icon && <PictureView src={entry.icon} />}
                onPress={() => answer(() => onChosen(index))}
              />
            ))
          : undefined
      }
      onClose={onDismiss && (() => answer(onDismiss))}
      onHide={() => {
        setShown(undefined);
        chosen.current?.();
        chosen.current = undefined;
      }}
    />
  );
}
