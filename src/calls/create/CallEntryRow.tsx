import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text } from 'react-native';
import { getDisplayDateAndTime } from '../../app/dates/dateHelpers';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { CallEntry, CreateCallScreenModel } from './CreateCallScreenModel';

interface CallEntryRowProps {
  entry: CallEntry;
  screen: CreateCallScreenModel;
}

export const CallEntryRow = observer(({ entry, screen }: CallEntryRowProps) => {
  const { formatMessage } = useIntl();
  const { callDate, name, number, party, title } = entry;
  if (title) {
    return (
      <Text accessibilityRole="header" style={styles.title}>
        {formatMessage(title)}
      </Text>
    );
  }
  const hasVideo = !!number || !StoreAwareModel.stores.appViewSettingsStore.callsVideoHidden;
  return (
    <PersonListRow
      person={party}
      optionalPersonName={name}
      subText={callDate && <DateText date={callDate} dateFormatter={getDisplayDateAndTime} />}
      showLetter={false}
      useLetterPadding={false}
      onVideoPress={hasVideo ? () => screen.onItemVideoPress(entry) : undefined}
      videoIconChecked={screen.canCallWithVideo(entry)}
      onPhonePress={() => screen.onItemPhonePress(entry)}
      phoneIconChecked={screen.canCall(entry)}
    />
  );
});

const styles = StyleSheet.create({
  title: {
    ...Typography.Small3,
    color: Palette.DarkGrey,
    paddingHorizontal: 16,
    paddingTop: 16,
    paddingBottom: 4,
  },
});
