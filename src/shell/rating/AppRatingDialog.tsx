/*
 * Leads the user through up to two dialogs, one after the other. A yes to the rating opens the
 * phone's store; a no, or the close button, leads to a second dialog with a text input. Which
 * dialog is visible, and whether the first has disappeared, is local state, and the answers are
 * posted as usage events. The ways through end in `finish`, which clears the dialog's flag in the
 * settings store.
 */
import { type ComponentRef, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, TextInput } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { openUrl } from '../../platform/links/openUrl';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { APP_STORE_LINK, GOOGLE_PLAY_STORE_LINK } from './appStores';
import { appRatingMessages } from './texts';

const APP_RATING_FEEDBACK_CHARS_LIMIT = 500;
/**
 * These strings go out in the usage events, so a changed one changes what is reported.
 */
const APP_RATING_ACTIONS = { GO_TO_STORE: 'yes', DONT_GO_TO_STORE: 'no', CANCEL_FEEDBACK: 'cancel' } as const;

/** Asks for a rating in the phone's store, and who gives none for what is to be improved. */
export function AppRatingDialog() {
  const { formatMessage } = useIntl();
  const { appViewSettingsStore } = StoreAwareModel.stores;
  const [ratingModalVisible, setRatingModalVisible] = useState(true);
  // Tells that the first dialog has gone from the screen, not just been told to go. The second
  // waits for it, so the two don't overlap.
  const [ratingModalHidden, setRatingModalHidden] = useState(false);
  const [feedbackModalVisible, setFeedbackModalVisible] = useState(false);
  const [feedbackText, setFeedbackText] = useState('');
  const feedbackInput = useRef<ComponentRef<typeof TextInput>>(null);
  const isAndroid = Platform.OS === 'android';

  const finish = () => {
    appViewSettingsStore.appRatingDialogVisible = false;
  };
  const openAppStore = () => {
    setRatingModalVisible(false);
    // A no or a cancelled feedback leaves this setting as it was.
    appViewSettingsStore.appActivationsCheckEnabled = false;
    UsageEventsReporter.postAppRatingEvent({ action: APP_RATING_ACTIONS.GO_TO_STORE });
    openUrl(isAndroid ? GOOGLE_PLAY_STORE_LINK : APP_STORE_LINK);
  };
  // Also called by the close button, so closing the first dialog is reported as 'no'.
  const openFeedbackModal = () => {
    setRatingModalVisible(false);
    setFeedbackModalVisible(true);
    UsageEventsReporter.postAppRatingEvent({ action: APP_RATING_ACTIONS.DONT_GO_TO_STORE });
  };
  const onRatingModalHide = () => {
    // After a yes the feedback flag is still false, and nothing more is to come; after a no it is
    // true, and the second dialog follows.
    if (!feedbackModalVisible) {
      finish();
    }
    setRatingModalHidden(true);
  };
  const submitFeedback = () => {
    UsageEventsReporter.postAppRatingEvent({ feedback: feedbackText });
    finish();
  };
  const closeFeedbackModal = () => {
    // Just hides the dialog: `finish` follows from its `onHide`, whereas `submitFeedback` calls it
    // at once.
    setFeedbackModalVisible(false);
    UsageEventsReporter.postAppRatingEvent({ action: APP_RATING_ACTIONS.CANCEL_FEEDBACK });
  };

  return (
    <>
      <ModalDialog
        name="app-rating"
        visible={ratingModalVisible}
        title={formatMessage(
          isAndroid ? appRatingMessages.askForRatingGooglePlay : appRatingMessages.askForRatingAppStore,
        )}
        buttons={[
          { id: 1, text: formatMessage(commonMessages.no), callback: openFeedbackModal },
          { id: 2, text: formatMessage(commonMessages.yes), callback: openAppStore },
        ]}
        closeButton
        onClose={openFeedbackModal}
        onHide={onRatingModalHide}
      />
      <ModalDialog
        name="app-rating-feedback"
        visible={feedbackModalVisible && ratingModalHidden}
        title={formatMessage(appRatingMessages.askForFeedback)}
        extraBodyView={
          <TextInput
            ref={feedbackInput}
            style={styles.input}
            value={feedbackText}
            onChangeText={setFeedbackText}
            accessibilityLabel={formatMessage(appRatingMessages.askForFeedback)}
            maxLength={APP_RATING_FEEDBACK_CHARS_LIMIT}
            autoCapitalize="sentences"
            autoCorrect
            multiline
          />
        }
        buttons={[
          { id: 1, text: formatMessage(commonMessages.cancel), callback: closeFeedbackModal },
          { id: 2, text: formatMessage(commonMessages.submit), callback: submitFeedback },
        ]}
        closeButton
        dismissKeyboardOnShow={false}
        onClose={closeFeedbackModal}
        onShow={() => feedbackInput.current?.focus()}
        onHide={finish}
      />
    </>
  );
}

/**
 * Without `textAlignVertical`, Android centres the text of a multiline input in its height.
 */
const styles = StyleSheet.create({
  input: {
    ...Typography.Small2,
    minHeight: 96,
    marginTop: 16,
    padding: 12,
    borderWidth: 1,
    borderRadius: 6,
    borderColor: Palette.Iron,
    textAlignVertical: 'top',
  },
});
