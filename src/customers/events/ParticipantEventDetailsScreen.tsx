/*
 * Shows one event in full: its readable title, its date and a row for each field worth listing.
 * The event comes with the navigation parameters, so nothing is loaded here, and three helpers
 * turn the raw record into the title, the time and the rows.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { LinkedText } from '../../ui/text/LinkedText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { ListScreen } from '../ListScreen';
import { eventTime } from './eventTime';
import { getHumanReadableEvent } from './getHumanReadableEvent';
import { type EventField, mapEventToField } from './mapEventToField';

export const ParticipantEventDetailsScreen = observer(({ navigation }: ScreenProps) => {
  // Observed, so that the date is redrawn after midnight, and in another time zone.
  void StoreAwareModel.stores.datesStore.currentDateStamp;
  // Without an event, an empty record gives an empty title and no rows instead of an error.
  const event = navigation.params.event ?? {};
  // The place is part of the key because names can repeat once nested details are flattened: a
  // "date" in the event and another in its details both become "Date".
  return (
    <ListScreen
      title={getHumanReadableEvent(useIntl(), event).title}
      subtitle={getDisplayDate(eventTime(event))}
      rows={mapEventToField(event)}
      keyOf={({ key }, place) => `${place} ${key}`}
      renderRow={(field) => <ParticipantEventFieldRow field={field} />}
      onBack={() => navigation.goBack()}
    />
  );
});

/**
 * The value is text by now: mapEventToField has turned arrays and objects into JSON, so ["a"] is
 * shown with its brackets.
 */
function ParticipantEventFieldRow({ field: { key, value } }: { field: EventField }) {
  return (
    <View style={styles.field}>
      <Text style={styles.label} numberOfLines={1}>
        {key}
      </Text>
      <LinkedText style={styles.value} numberOfLines={1}>
        {value}
      </LinkedText>
    </View>
  );
}

const styles = StyleSheet.create({
  field: { paddingHorizontal: 16, paddingVertical: 10 },
  label: { ...Typography.Small3, color: Palette.DarkGrey, marginBottom: 4, textAlign: 'left' },
  value: { ...Typography.Regular1, textAlign: 'left' },
});
