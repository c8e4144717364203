/*
 * Builds a dialog's content and hands it to `Presentation`, which decides when it is drawn and
 * moves it in and out. The content is either the owner's children or the standard column of title,
 * body, buttons and options, and it stands in a centred box or a bottom sheet; a spinner may stand
 * alone. Nothing here closes a dialog: presses only call the owner's callbacks, and the owner then
 * changes `visible`. Opening and closing are also written to the navigation store, which all
 * dialogs share.
 */
import { type ReactElement, type ReactNode, useContext, useLayoutEffect } from 'react';
import { useIntl } from 'react-intl';
import { Keyboard, Platform, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Button } from '../buttons/Button';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_progress } from '../images/icons';
import { ProgressView } from '../images/ProgressView';
import { column } from '../screens/column';
import { ScreenContainer } from '../screens/ScreenContainer';
import { LinkedText } from '../text/LinkedText';
import { OpenLinkContext } from '../text/OpenLinkContext';
import { texts } from '../texts';
import { Palette } from '../tokens/Palette';
import { TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { ModalCloseIcon } from './ModalCloseIcon';
import { Presentation } from './Presentation';

/** Loaded on demand, since the HTML parser is large and only the service's notices need it. */
const loadHtmlText = () => (require('../text/HtmlText') as typeof import('../text/HtmlText')).HtmlText;

/**
 * A press only runs `callback`, and the dialog stays open unless the owner hides it. The `id`
 * serves as the React key, so it must be unique among the dialog's buttons.
 */
interface DialogButton {
  id: number;
  text: string;
  callback: () => void;
  important?: boolean;
}

interface ModalDialogProps {
  /** A unique name in kebab-case. */
  name: string;
  /**
   * After a change to `false` the dialog is still drawn from its current props while it moves out,
   * so an owner that clears the title or body at the same moment makes them vanish too early.
   * `onHide` tells when they can go.
   */
  visible: boolean;
  title?: string;
  body?: string;
  displayBodyAsHTML?: boolean;
  /**
   * Stands between body and buttons. In a sheet it gets no side padding and has to bring its own.
   */
  extraBodyView?: ReactNode;
  /** Replaces title, body, buttons and options. */
  children?: ReactNode;
  buttons?: DialogButton[];
  /**
   * On unless switched off, and read only at the moment of opening.
   */
  dismissKeyboardOnShow?: boolean;
  closeButton?: boolean;
  fullHeight?: boolean;
  /** Slides up from the bottom edge. */
  bottomSheet?: boolean;
  /** `BottomSheetOption`s. */
  bottomSheetOptions?: ReactElement[];
  /** At the right end of the title. */
  bottomSheetTitleButton?: ReactNode;
  /** Shows only a spinner, on the dimmed screen or in the sheet. */
  progress?: boolean;
  /** Drawn for the system, above whatever is open. */
  isSystem?: boolean;
  /** The user wants to close the dialog. It stays until `visible` changes. */
  onClose?: () => void;
  /**
   * Called when the dialog has fully moved in, and not if that movement was interrupted.
   */
  onShow?: () => void;
  /** The dialog has disappeared, and the next one can be shown. */
  onHide?: () => void;
}

const doNothing = () => {};

/** Every dialog of the app: questions, notices, spinners and sheets of options. */
export function ModalDialog(props: ModalDialogProps) {
  const { name, visible, title, body, children, closeButton = false, fullHeight = false } = props;
  const { bottomSheet = false, progress = false, dismissKeyboardOnShow = true, isSystem = false } = props;
  const { onClose = doNothing, onShow = doNothing, onHide = doNothing } = props;
  const { formatMessage } = useIntl();
  const window = useWindowDimensions();
  useStatusBar(name, visible, dismissKeyboardOnShow);

  // Any falsy `children`, such as `null` or an empty string, gives the standard content.
  const content = children ? (
    <View style={[fullHeight && styles.fullHeight, !bottomSheet && styles.indented]}>{children}</View>
  ) : (
    <StandardContent {...props} />
  );
  // Without a sheet, `progress` replaces everything in the box, children included. A sheet keeps
  // its title and body and shows the spinner below them.
  const isBare = progress && !bottomSheet;
  // A window of 400 by 800 leaves 8 at each side and 40 above and below. Sheets and the bare
  // spinner go without these margins.
  const margins = { marginHorizontal: window.width * 0.02, marginVertical: window.height * 0.05 };

  // The two outer views let touches through by `box-none`. Without it they would catch a press
  // beside the content, and the backdrop of `Presentation` couldn't close the dialog.
  return (
    <Presentation
      visible={visible}
      entry={bottomSheet ? 'slide' : 'fade'}
      name={title || body || (props.bottomSheetOptions && formatMessage(texts.options))}
      isSystem={isSystem}
      onClose={onClose}
      onShow={onShow}
      onHide={onHide}
    >
      <View style={[styles.place, bottomSheet && styles.atBottom]} pointerEvents="box-none">
        <View
          style={[styles.frame, !bottomSheet && !isBare && margins, fullHeight && styles.fullHeight]}
          pointerEvents="box-none"
        >
          {isBare ? (
            <ProgressView src={icon_progress} />
          ) : bottomSheet ? (
            <ScreenContainer style={styles.sheet} forceInset={{ bottom: 'always', top: 'never' }}>
              {content}
            </ScreenContainer>
          ) : (
            <View style={[styles.box, fullHeight && styles.fullHeight]}>{content}</View>
          )}
          {closeButton && (
            <View style={styles.closeHolder}>
              <PlatformTouchable onPress={onClose} accessibilityLabel={formatMessage(commonMessages.close)}>
                <View style={styles.close}>
                  <ModalCloseIcon />
                </View>
              </PlatformTouchable>
            </View>
          )}
        </View>
      </View>
    </Presentation>
  );
}

/**
 * Gets the props of `ModalDialog` as they came, so the defaults are set here again and have to
 * agree with those above.
 */
function StandardContent({
  title = '',
  body = '',
  displayBodyAsHTML = false,
  extraBodyView,
  buttons = [],
  bottomSheet = false,
  bottomSheetOptions = [],
  bottomSheetTitleButton,
  progress = false,
  closeButton = false,
  onClose = doNothing,
}: ModalDialogProps) {
  const openLink = useContext(OpenLinkContext);
  const HtmlText = displayBodyAsHTML ? loadHtmlText() : undefined;
  // With "handled", a button reacts to the first tap even while the keyboard is open; otherwise
  // that tap would only close the keyboard.
  return (
    <ScrollView style={styles.scroll} keyboardShouldPersistTaps="handled">
      {title !== '' && (
        <View style={[styles.indented, styles.titleRow, closeButton && styles.besideClose]}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {bottomSheetTitleButton}
        </View>
      )}
      {body !== '' && (
        <View style={[styles.indented, styles.body]}>
          {HtmlText ? (
            <HtmlText html={body} style={styles.bodyText} onLinkPress={(url) => openLink(url, onClose)} />
          ) : (
            <LinkedText style={styles.bodyText}>{body}</LinkedText>
          )}
        </View>
      )}
      {extraBodyView && <View style={!bottomSheet && styles.indented}>{extraBodyView}</View>}
      {buttons.length > 0 && (
        <View style={[styles.indented, styles.buttons]}>
          {buttons.map(({ id, text, callback, important }) => (
            <Button
              key={id}
              title={text}
              onPress={callback}
              style={styles.button}
              textStyle={important ? styles.importantButtonText : styles.buttonText}
            />
          ))}
        </View>
      )}
      {bottomSheet && progress && <ProgressView style={styles.sheetProgress} />}
      {!progress && bottomSheetOptions.length > 0 && (
        <View style={[styles.options, title !== '' && styles.belowTitle]}>{bottomSheetOptions}</View>
      )}
    </ScrollView>
  );
}

/** The status bar follows the dialog that was opened last. */
function useStatusBar(name: string, visible: boolean, dismissKeyboard: boolean): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only opening and closing count
  useLayoutEffect(() => {
    // Nothing to do on closing: React has already run the cleanup of the opening before it gets
    // here.
    if (!visible) {
      return;
    }
    const { navigationStore } = StoreAwareModel.stores;
    // Takes the store over from a dialog opened earlier, whose cleanup then finds a foreign name
    // and changes nothing.
    navigationStore.modalOpenedName = name;
    // In the browser it would take away the focus, which the dialog restores when it closes.
    if (dismissKeyboard && Platform.OS !== 'web') {
      Keyboard.dismiss();
    }
    navigationStore.modalOpened = true;
    navigationStore.updateStatusBarColor();
    return () => {
      // Also runs when the dialog is unmounted while visible. With "first" and then "second" open,
      // closing "first" leaves the store alone, as it holds "second". Two open dialogs of the same
      // name would reset the store for each other, so names must differ.
      if (navigationStore.modalOpenedName === name) {
        navigationStore.modalOpened = false;
        navigationStore.updateStatusBarColor();
        navigationStore.modalOpenedName = '';
      }
    };
  }, [visible]);
}

/**
 * The box and the sheet are as high as their content until space runs out; then they shrink and
 * the content scrolls. The options' padding of 8 and the 16 of each `BottomSheetOption` add up to
 * the 24 of `indented`, so their contents line up with the title. `besideClose` widens the right
 * padding from 24 to 48, to keep a long title from running under the close button.
 */
const styles = StyleSheet.create({
  place: { ...column, flex: 1, justifyContent: 'center' },
  atBottom: { justifyContent: 'flex-end' },
  frame: { flexShrink: 1, justifyContent: 'center' },
  fullHeight: { flex: 1 },
  box: { flexShrink: 1, paddingVertical: 24, borderRadius: 12, backgroundColor: Palette.White },
  sheet: {
    flexShrink: 1,
    paddingTop: 32,
    paddingBottom: 12,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    backgroundColor: Palette.White,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  // Options have this padding themselves, so that the press feedback has the full width.
  indented: { paddingHorizontal: 24 },
  titleRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  besideClose: { paddingRight: 48 },
  title: { ...Typography.Heading2, flexShrink: 1, minWidth: 0 },
  body: { marginTop: 8 },
  bodyText: { ...Typography.Regular1, color: Palette.DarkGrey },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8, marginTop: 24 },
  button: { height: TOUCH_SIZE, minWidth: 64 },
  buttonText: { ...Typography.Regular1, color: Palette.Accent },
  importantButtonText: { ...Typography.Regular3, color: Palette.Accent },
  options: { paddingHorizontal: 8 },
  belowTitle: { marginTop: 8 },
  sheetProgress: { marginVertical: 16 },
  closeHolder: { position: 'absolute', top: 0, right: 0 },
  close: {
    width: TOUCH_SIZE,
    height: TOUCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
