/*
 * Subscribes to `openDialogs` and draws the first dialog it holds as a modal card with a title, a
 * text and a list or row of entries. Choosing an entry or dismissing the card closes the dialog in
 * `openDialogs` and then runs its callback. Nothing is kept here about what is open, so a waiting
 * dialog appears as soon as the one before it is closed.
 */
import { useSyncExternalStore } from 'react';
import { Image, Modal, Pressable, StyleSheet, Text, View } from 'react-native';
import { type OpenDialog, openDialogs } from './openDialogs';

/** Draws the dialogs that the system doesn't offer. Stands once in the app, after everything else. */
export function SystemDialogs() {
  // React compares the results of `get` by identity, so it has to return the same array until a
  // dialog opens or closes; a new array each time would render without end. With an empty array
  // `dialog` is undefined and nothing is drawn.
  const [dialog] = useSyncExternalStore(openDialogs.onChange, openDialogs.get);
  return dialog ? <SystemDialog dialog={dialog} /> : null;
}

function SystemDialog({ dialog }: { dialog: OpenDialog }) {
  // `onChosen` gets the position among the drawn `entries`. Where the request had more options
  // than are drawn, the callback has to translate: in a list without its 'Cancel', entry 1 is
  // option 2.
  const { title, text, layout, entries, onChosen, onDismiss } = dialog;
  // The answer may open the next dialog, so this one goes first.
  const answer = (act: () => void) => {
    openDialogs.close(dialog);
    act();
  };
  // Without `onDismiss` this stays undefined: the backdrop and the system's close request then do
  // nothing, and the user has to choose an entry.
  const dismiss = onDismiss && (() => answer(onDismiss));
  // The backdrop is a sibling drawn before the card, not its parent, so a touch on the card's
  // title or text doesn't dismiss the dialog. It claims the touch at the start because only the
  // responder gets `onResponderRelease`.
  return (
    <Modal transparent animationType="fade" onRequestClose={dismiss} aria-label={title ?? text}>
      <View style={styles.screen}>
        <View style={styles.backdrop} onStartShouldSetResponder={() => true} onResponderRelease={dismiss} />
        <View style={styles.card}>
          {title ? (
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
          ) : null}
          {text ? <Text style={styles.text}>{text}</Text> : null}
          <View style={layout === 'list' ? styles.list : styles.buttons}>
            {entries.map((entry, index) => (
              <Pressable
                // biome-ignore lint/suspicious/noArrayIndexKey: two entries may have the same text, and none moves
                key={index}
                role="button"
                style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
                onPress={() => answer(() => onChosen(index))}
              >
                {entry.icon ? <Image source={entry.icon} style={styles.icon} /> : null}
                <Text
                  style={[
                    layout === 'list' ? styles.listText : styles.buttonText,
                    entry.isDestructive && styles.destructive,
                  ]}
                >
                  {entry.text}
                </Text>
              </Pressable>
            ))}
          </View>
        </View>
      </View>
    </Modal>
  );
}

/**
 * The screen's padding leaves a card of 296 on a width of 360, and from 404 on the card stays at
 * 340. The backdrop is positioned absolutely so that it also covers that padding. `flexShrink`
 * lets a long list text wrap beside its icon.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', alignItems: 'center', padding: 32 },
  backdrop: { position: 'absolute', inset: 0, backgroundColor: '#00000080' },
  card: {
    width: '100%',
    maxWidth: 340,
    maxHeight: '100%',
    borderRadius: 12,
    backgroundColor: '#FFFFFF',
    padding: 8,
  },
  title: { margin: 12, marginBottom: 4, fontSize: 18, fontWeight: '600', color: '#1B1B1F' },
  text: { margin: 12, marginTop: 8, fontSize: 15, lineHeight: 21, color: '#45464F' },
  list: { marginVertical: 4 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end' },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 48,
    paddingHorizontal: 12,
    borderRadius: 8,
  },
  pressed: { backgroundColor: '#0000000F' },
  icon: { width: 24, height: 24, marginRight: 16 },
  listText: { flexShrink: 1, fontSize: 16, color: '#1B1B1F' },
  buttonText: { fontSize: 15, fontWeight: '600', color: '#1B1B1F' },
  destructive: { color: '#BA1A1A' },
});
