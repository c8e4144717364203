/*
 * Shows the customer of a conversation, with rows that lead to related screens. The outer
 * component creates the screen model and hands it down to the rows, so both read the same
 * observable state. A spinner stands in for the content while the model is loading; then the
 * heading and the rows appear, provided that the conversation has a customer. Presses go straight
 * to the model's handlers, which do the navigation.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ProgressView } from '../../ui/images/ProgressView';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { CustomerHeading } from '../CustomerHeading';
import { ParticipantInfoScreenModel } from './ParticipantInfoScreenModel';
import { participantInfoMessages } from './texts';

/**
 * Loading can also end without a customer. Then neither the spinner nor the rows are drawn, and
 * the header with its back button is what remains.
 */
export const ParticipantInfoScreen = observer(({ navigation }: ScreenProps<'csgConversation'>) => {
  const info = useScreenModel(() => new ParticipantInfoScreenModel(navigation));
  return (
    <FormScrollContainer header={<HeaderButton onPress={info.goBack} />}>
      {info.isLoading ? (
        <ProgressView style={styles.progress} />
      ) : (
        info.customer && (
          <>
            <CustomerHeading customer={info.customer} hasPicture />
            <Places info={info} />
          </>
        )
      )}
    </FormScrollContainer>
  );
});

/** Links to the other screens about the customer. */
const Places = observer(({ info }: { info: ParticipantInfoScreenModel }) => {
  const { formatMessage } = useIntl();
  // Both values belong to the conversation, whereas the count of past conversations is the
  // customer's and may still be an empty text when the rows first appear. The number and the dot
  // are independent: 3 notes with 0 unread messages give "3" without a dot.
  const { internalNotesNumber, unreadSubConversationMessagesCount } = info.conversation;
  const { optionConversations, optionEvents, optionInternalNotes, optionProfile, optionThisConversation } =
    participantInfoMessages;
  return (
    <View style={styles.places}>
      <ListRow text={formatMessage(optionProfile)} onPress={info.onProfileClick} />
      <ListRow text={formatMessage(optionEvents)} onPress={info.onEventsClick} />
      <ListRow
        text={formatMessage(optionConversations)}
        rightText={info.conversationsNumber}
        onPress={info.onPastConversationsClick}
      />
      <Text style={styles.caption}>{formatMessage(optionThisConversation)}</Text>
      <ListRow
        text={formatMessage(optionInternalNotes)}
        rightText={`${internalNotesNumber}`}
        unreadDot={unreadSubConversationMessagesCount > 0}
        onPress={info.onInternalNotesClick}
      />
    </View>
  );
});

/**
 * The automatic vertical margins share out the free height, which centres the spinner.
 */
const styles = StyleSheet.create({
  places: { paddingLeft: PAGE_MARGIN, paddingTop: 16, paddingBottom: 24 },
  caption: { ...Typography.Small3, color: Palette.DarkGrey, marginTop: 32, textAlign: 'left' },
  progress: { marginVertical: 'auto' },
});
