/*
 * Opens each kind of dialog from a column of buttons. One state value, shown, names the open
 * dialog, and each ModalDialog compares it with its own name to work out visible, so at most one
 * of them is open at a time. A press sets the value; the dialogs' buttons, options and onClose
 * lead to close, which clears it. The action sheet stands apart: it is opened by a function call
 * and doesn't touch shown.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Button } from '../buttons/Button';
import { BottomSheetOption } from '../dialogs/BottomSheetOption';
import { ModalCloseIcon } from '../dialogs/ModalCloseIcon';
import { ModalDialog } from '../dialogs/ModalDialog';
import { showActionSheet } from '../dialogs/showActionSheet';
import { icon_phone } from '../images/icons';
import { PictureView } from '../images/Picture';
import { ValidatedTextInput } from '../inputs/ValidatedTextInput';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { Section } from './Section';
import { LONG_TEXT, SAMPLE_PICTURE } from './samples';

/**
 * Body of the notice dialog, passed together with displayBodyAsHTML. It mixes a heading, bold
 * text, a link, a list with an escaped ampersand and an image. The image is a data URI, so it
 * needs no network.
 */
const html =
  '<h2>Hello!</h2><p>A <b>notice</b> of the service with <a href="https://www.example.com">a link</a>.</p>' +
  '<ul><li>First</li><li>Second, &amp; longer than the line that it stands in</li></ul>' +
  `<img alt="A picture" src="${SAMPLE_PICTURE}">`;

/**
 * The button list in the JSX repeats these names by hand. TypeScript rejects a name there that
 * this union lacks, but it doesn't notice a member that the list leaves out, so a new dialog has
 * to be entered in both places.
 */
type Shown = 'question' | 'notice' | 'long' | 'sheet' | 'busy sheet' | 'waiting' | 'full height';

export function DialogsGallery() {
  // Undefined means that no dialog is open, which is also the state at the start.
  const [shown, setShown] = useState<Shown>();
  const close = () => setShown(undefined);
  // Shared by the question and the long dialog. The long one copies each button with its text
  // replaced by LONG_TEXT, and so keeps the ids, the callbacks and the important mark.
  const buttons = [
    { id: 1, text: 'Cancel', callback: close },
    { id: 2, text: 'Leave', callback: close, important: true },
  ];
  // The index gives each option its own state: 0 is checked, 1 has a price as its second line, and
  // 2 is expandable and carries LONG_TEXT. The text is the key, so the three strings must differ.
  const options = ['Call', 'Call through the mobile network', LONG_TEXT].map((text, index) => (
    <BottomSheetOption
      key={text}
      text={text}
      subText={index === 1 ? '0.02 € a minute' : ''}
      image={<PictureView src={icon_phone} />}
      checked={index === 0}
      expandable={index === 2}
      onPress={close}
    />
  ));

  // The ModalDialogs stay mounted whether open or not; opening and closing changes their visible
  // prop. The busy sheet passes progress and no options, so it shows the sheet before there is
  // anything to choose from.
  return (
    <Section title="Dialogs">
      <ModalCloseIcon />
      {(['question', 'notice', 'long', 'sheet', 'busy sheet', 'waiting', 'full height'] as const).map(
        (name) => (
          <Button
            key={name}
            title={`Show: ${name}`}
            textStyle={styles.accent}
            onPress={() => setShown(name)}
          />
        ),
      )}
      <Button
        title="Show: action sheet"
        textStyle={styles.accent}
        onPress={() =>
          showActionSheet(
            [{ text: 'Share' }, { text: 'Delete', destructive: true }, { text: 'Cancel', cancel: true }],
            'The message',
          )
        }
      />
      <ModalDialog
        name="gallery-question"
        visible={shown === 'question'}
        title="Leave this conversation?"
        body="You won't get its messages any more. Read more at www.example.com"
        extraBodyView={<ValidatedTextInput valid placeholder="Why?" />}
        buttons={buttons}
        onClose={close}
      />
      <ModalDialog
        name="gallery-notice"
        visible={shown === 'notice'}
        title="News"
        body={html}
        displayBodyAsHTML
        closeButton
        buttons={[{ id: 1, text: 'OK', callback: close, important: true }]}
        onClose={close}
      />
      <ModalDialog
        name="gallery-long"
        visible={shown === 'long'}
        title={LONG_TEXT}
        body={`${LONG_TEXT}. `.repeat(20)}
        buttons={buttons.map((button) => ({ ...button, text: LONG_TEXT }))}
        onClose={close}
      />
      <ModalDialog
        name="gallery-sheet"
        visible={shown === 'sheet'}
        bottomSheet
        title="How do you want to call?"
        bottomSheetOptions={options}
        onClose={close}
      />
      <ModalDialog
        name="gallery-busy-sheet"
        visible={shown === 'busy sheet'}
        bottomSheet
        progress
        title="How do you want to call?"
        onClose={close}
      />
      <ModalDialog name="gallery-waiting" visible={shown === 'waiting'} progress onClose={close} />
      <ModalDialog
        name="gallery-full-height"
        visible={shown === 'full height'}
        fullHeight
        closeButton
        onClose={close}
      >
        <Text style={Typography.Regular2}>Somebody else's page</Text>
      </ModalDialog>
    </Section>
  );
}

const styles = StyleSheet.create({ accent: { color: Palette.Accent } });
