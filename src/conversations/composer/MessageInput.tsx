/*
 * Shows a conversation's composer in one of three forms: nothing while it isn't visible, the
 * recording bar while a voice message is recorded, or the text field with suggestions, buttons and
 * photos. What it shows comes from the model in `input`, which the observers here read while
 * rendering, so a change in the model redraws them. Layout effects hand the owner's callbacks and
 * the conversation to the model before it is shown. Presses go to the model, and files come back
 * through `onFileSelected`. Sending is left to the owner, who is told by `onSendClick`.
 */
import { observer } from 'mobx-react-lite';
import { useDeferredValue, useEffect, useLayoutEffect } from 'react';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { isPhoneNumberJid } from '../../app/addresses/jidUtils';
import { onBackButton } from '../../platform/device/backButton';
import { Button } from '../../ui/buttons/Button';
import { IconButton } from '../../ui/buttons/IconButton';
import { useShownDialog } from '../../ui/dialogs/shownDialogs';
import {
  icon_attachment,
  icon_images,
  icon_note,
  icon_record_voice,
  icon_settings,
} from '../../ui/images/icons';
import { BesideField } from '../../ui/inputs/BesideField';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { useLaterFrame } from '../../ui/screens/useLaterFrame';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { MentionInput } from './MentionInput';
import { MentionList } from './MentionList';
import type { MessageInputListener, MessageInputModel } from './MessageInputModel';
import { PhotoGallery } from './PhotoGallery';
import { RecordingBar } from './RecordingBar';
import { composerMessages } from './texts';

/**
 * The two callbacks inherited from the listener are copied into the model, which calls them. The
 * other callbacks and the texts are read from the props while rendering.
 */
export interface MessageInputProps extends MessageInputListener {
  /** Made by the owner, and kept as long as the screen. */
  input: MessageInputModel;
  /** The conversation's bare chat address; its draft is kept under it. */
  conversationJid: string;
  /**
   * Gets no text: the owner reads that from `input`.
   */
  onSendClick?: () => void;
  onSettingsClick?: () => void;
  onFocus?: () => void;
  /**
   * Of the three placeholders a note's comes first, then that for SMS, then this one.
   */
  placeholderText?: string;
  placeholderNoteText?: string;
  placeholderSmsText?: string;
  /** The name of the buttons that send a text or a voice message. */
  buttonText?: string;
  /**
   * Not used by the text field: it reaches the recording bar, which is given all the props.
   */
  cancelRecordingText?: string;
  autoFocus?: boolean;
  /** Suggests members to mention. */
  mentioner?: boolean;
  /**
   * Decides only whether the button is there. Whether a note is being written is kept in the
   * draft.
   */
  internalNoteSupport?: boolean;
  /**
   * The button also needs a conversation with a phone number, and hides while a note is written.
   */
  smsSupport?: boolean;
  smsSettingsSupport?: boolean;
  /**
   * Copied into the model, where it makes `smsActive` true whatever the draft says and lets a
   * press on "SMS" do nothing.
   */
  smsOnly?: boolean;
  /** Without photos, files and voice messages. */
  textOnly?: boolean;
  /**
   * When false, nothing is drawn, but the effects go on, so the model stays shown and keeps its
   * listener.
   */
  visible?: boolean;
}

/** The composer at the bottom of a conversation. */
export const MessageInput = observer((props: MessageInputProps) => {
  const { input, conversationJid, smsOnly = false, onChange, onFileSelected, visible = true } = props;
  // `show` returns the function that ends it, and React runs that as the cleanup, on unmounting or
  // when another model is passed. A voice message that is still being recorded is then cancelled.
  useEffect(() => input.show(), [input]);
  // React runs layout effects before ordinary ones, so this precedes `show` on mounting although
  // it is written after it. `show` may pass on a photo that the draft was waiting for, which needs
  // the right conversation and a listener.
  useLayoutEffect(() => {
    input.listener = { onChange, onFileSelected };
    input.smsOnly = smsOnly;
    input.setConversationJid(conversationJid);
  }, [input, onChange, onFileSelected, smsOnly, conversationJid]);
  // Hooks have to run in the same order in each render, so they all stand above the early returns.
  useBackButton(input);
  // Until this is true, an empty view of the height `TOUCH_SIZE` takes the place of the button
  // row.
  const hasButtons = useLaterFrame();

  if (!visible) {
    return null;
  }
  // The bar replaces the text field, too. The text is kept in the model, so it is there again when
  // the bar closes.
  if (input.recordVoiceActive) {
    return <RecordingBar {...props} />;
  }
  return (
    <>
      {props.mentioner && <Suggestions input={input} />}
      <ScreenContainer forceInset={insets} style={[styles.box, input.noteActive && styles.noteBox]}>
        <MentionInput
          input={input}
          placeholder={placeholderOf(props)}
          autoFocus={props.autoFocus}
          onFocus={() => {
            // The counterpart is in `onGalleryIconClick`, which takes the focus from the field
            // when the photos open. So the keyboard and the photos don't compete for the space.
            input.closeGallery();
            props.onFocus?.();
          }}
          style={Typography.Regular1}
          mentionStyle={Typography.Regular3}
        />
        {hasButtons ? <ButtonRow {...props} /> : <View style={styles.noButtons} />}
      </ScreenContainer>
      {input.galleryOpened && (
        <PhotoGallery onPhotoSelected={input.onPhotoSelected} onPicking={input.onPhotoPicking} />
      )}
    </>
  );
});

/**
 * The back button closes the photos first. It is a layout effect because that ends while another screen covers this
 * one: then the press is meant for the other screen.
 */
function useBackButton(input: MessageInputModel): void {
  useLayoutEffect(
    () =>
      onBackButton(() => {
        // Read before closing, since afterwards it would be false each time. The result tells
        // whether this press has closed the photos.
        const isOpen = input.galleryOpened;
        input.closeGallery();
        return isOpen;
      }),
    [input],
  );

  // Read during the render of the observer that calls this hook, so opening or closing the photos
  // runs it again with the new value.
  const { closeGallery, galleryOpened } = input;
  useShownDialog(galleryOpened, closeGallery);
}

/**
 * A draft can have both a note and SMS switched on, as each button toggles its own flag. The note
 * is therefore asked first: with both on, the result is `placeholderNoteText`.
 */
function placeholderOf(props: MessageInputProps): string | undefined {
  if (props.input.noteActive) {
    return props.placeholderNoteText;
  }
  return props.input.smsActive ? props.placeholderSmsText : props.placeholderText;
}

/** Debounced: they come a moment after the letter for which they are looked up. */
const Suggestions = observer(({ input }: { input: MessageInputModel }) => (
  <MentionList text={useDeferredValue(input.text)} onPersonSelected={input.onPersonSelected} />
));

/**
 * An observer of its own: `canSend` and `isSending` are read here and not in `MessageInput`, so a
 * change of them redraws the row without the text field.
 */
const ButtonRow = observer((props: MessageInputProps) => {
  const { input, conversationJid, internalNoteSupport, smsSupport, smsSettingsSupport } = props;
  const { formatMessage } = useIntl();
  const { noteActive, smsActive } = input;
  const hasPhoneNumber = isPhoneNumberJid(conversationJid);
  // Neither a note nor an SMS can carry a file. With a note active, the buttons for photos, files
  // and voice messages disappear along with "SMS", while "Send" stays.
  const takesFiles = !noteActive && !props.textOnly && !smsActive;

  return (
    <BesideField style={styles.buttons}>
      {internalNoteSupport && (
        <IconButton
          src={icon_note}
          onPress={input.onNoteClick}
          accessibilityLabel={formatMessage(composerMessages.note)}
          {...{ [pressedState]: noteActive }}
          imageStyle={noteActive ? styles.noteIcon : styles.icon}
        />
      )}
      {smsActive && smsSettingsSupport && hasPhoneNumber && (
        <IconButton
          src={icon_settings}
          onPress={props.onSettingsClick}
          accessibilityLabel={formatMessage(composerMessages.smsSettings)}
          imageStyle={styles.icon}
        />
      )}
      <View style={styles.space} />
      {!noteActive && smsSupport && hasPhoneNumber && (
        <Button
          title="SMS"
          onPress={input.onSmsClick}
          extendedHitSlop
          style={styles.textButton}
          textStyle={smsActive ? styles.smsActive : styles.sms}
        />
      )}
      {takesFiles && (
        <>
          <IconButton
            src={icon_images}
            onPress={() => void input.onGalleryIconClick()}
            accessibilityLabel={formatMessage(composerMessages.photos)}
            aria-expanded={input.galleryOpened}
            imageStyle={input.galleryOpened ? styles.openIcon : styles.icon}
          />
          <IconButton
            src={icon_attachment}
            onPress={() => void input.onFileIconClick()}
            accessibilityLabel={formatMessage(composerMessages.file)}
            imageStyle={styles.icon}
          />
          <IconButton
            src={icon_record_voice}
            onPress={() => void input.onRecordVoiceClick()}
            accessibilityLabel={formatMessage(composerMessages.voiceMessage)}
            imageStyle={styles.icon}
          />
        </>
      )}
      <Button
        title={props.buttonText}
        onPress={() => {
          // Comes first, while the button is still enabled and has the focus. Sending empties the
          // text, which disables the button.
          returnToField(input);
          props.onSendClick?.();
        }}
        disabled={!input.canSend}
        loading={input.isSending}
        loadingInColor
        handledDisabledStyle
        extendedHitSlop
        style={styles.sendButton}
        textStyle={input.canSend ? styles.sendEnabled : styles.send}
      />
    </BesideField>
  );
});

/** In the browser, "Send" loses the focus once it is disabled, which would leave keyboard users nowhere. */
function returnToField({ field }: MessageInputModel): void {
  // The platform is asked first because `document` exists only in the browser. A focus that is not
  // on a button is left where it is.
  if (Platform.OS === 'web' && document.activeElement?.matches('[role=button]')) {
    field?.focus();
  }
}

/** On phones a button can't be "pressed", only "selected". */
const pressedState = Platform.OS === 'web' ? 'aria-pressed' : 'aria-selected';
const insets = { bottom: 'always', top: 'never' } as const;
/**
 * The base of the icon styles. The variants replace only the colour, so an icon keeps its size
 * when its state changes.
 */
const icon = { width: 24, height: 24, tintColor: Palette.VeryLightGrey };
const label = { ...Typography.Small3, paddingVertical: 0 };

/**
 * `noteBox` follows `box` in the style array, so its background wins. The `4D` appended there is
 * an alpha value of 77 / 255, about 30 %, and needs `SoftAccent` to be a six-digit hex colour.
 */
const styles = StyleSheet.create({
  box: { backgroundColor: Palette.White, borderTopWidth: 1, borderTopColor: Palette.MidGrey },
  noteBox: { backgroundColor: `${Palette.SoftAccent}4D` },
  noButtons: { height: TOUCH_SIZE },
  buttons: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6 },
  space: { flex: 1 },
  icon,
  noteIcon: { ...icon, tintColor: Palette.Accent },
  openIcon: { ...icon, tintColor: Palette.DarkBlue },
  textButton: { height: 44 },
  // The neighbours don't move when it shows a spinner.
  sendButton: { height: 44, minWidth: 51 },
  sms: { ...label, fontSize: 16, color: Palette.VeryLightGrey },
  smsActive: { ...label, fontSize: 16, color: Palette.DodgerBlue },
  send: { ...label, color: Palette.DarkGrey },
  sendEnabled: { ...label, color: Palette.Accent },
});
