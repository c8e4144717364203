/*
 * Shows how a call went once it is over, and offers the way out. The call's own flags choose the
 * status text, and its collectFeedback chooses what stands below: the feedback panel or a plain
 * close button. Skipping the feedback and pressing close both run the screen model's navigateBack.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import { IconButton } from '../../ui/buttons/IconButton';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { icon_close, icon_phone_hangup } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { type FormScroll, FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { CallFeedbackPanel } from '../feedback/CallFeedbackPanel';
import type { LayoutProps } from './CallScreen';
import { CallStatus } from './CallStatus';
import { callStyles } from './callStyles';
import { callMessages } from './texts';

/** The call is over; the screen stays until the user closes it. */
export const EndedLayout = observer(({ call, screen }: LayoutProps) => {
  const { formatMessage } = useIntl();
  // The first flag that holds decides, so the order matters if several are set: a graceful end
  // wins over an error, and an error over a missing answer. Only the graceful end adds the call's
  // duration.
  const status = call.hasEndedGracefully
    ? `${formatMessage(callMessages.callEnded)} - ${getDisplayDuration(call.duration)}`
    : call.hasEndedWithError
      ? formatMessage(callMessages.callEndErrorReason)
      : call.hasNoAnswer
        ? formatMessage(callMessages.callNoAnswer)
        : '';
  const title = useScreenTitle(call.activeParticipantName);
  // Is null until the container is mounted, hence the optional call below. The panel stands last
  // in the content, so scrolling to the end brings its newly shown options into view.
  const scroll = useRef<FormScroll>(null);
  // The call's id is the panel's key: another call gets a fresh panel instead of one that keeps
  // what was entered for the call before.
  return (
    <FormScrollContainer hasNavigationHeader ref={scroll}>
      <View style={styles.top}>
        <PictureView src={icon_phone_hangup} style={styles.picture} />
        <Text ref={title} accessibilityRole="header" style={callStyles.name} numberOfLines={2}>
          {call.activeParticipantName}
        </Text>
        <CallStatus text={status} />
      </View>
      <View style={styles.endedCallBottomContainer}>
        {call.collectFeedback ? (
          <CallFeedbackPanel
            key={call.id}
            model={screen.feedbackOn(call)}
            onSkipFeedbackClick={screen.navigateBack}
            onOptionsShown={() => scroll.current?.scrollToEnd()}
          />
        ) : (
          <IconButton
            rounded
            src={icon_close}
            onPress={screen.navigateBack}
            accessibilityLabel={formatMessage(commonMessages.close)}
            style={styles.close}
          />
        )}
      </View>
    </FormScrollContainer>
  );
});

/**
 * The top part grows into the height that is left over, which keeps the panel or the close button
 * low on the screen.
 */
const styles = StyleSheet.create({
  top: { flexGrow: 1, alignItems: 'center', paddingTop: 96, paddingHorizontal: 24 },
  picture: { width: 72, height: 72, marginBottom: 24 },
  endedCallBottomContainer: { alignItems: 'center', paddingVertical: 48 },
  close: { backgroundColor: Palette.White },
});
