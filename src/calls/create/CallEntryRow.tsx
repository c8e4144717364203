/*
 * Draws one entry of the call list, either as a heading or as a person with buttons for phone and
 * video. The screen model decides whether a call is possible and handles the presses.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { getDisplayDateAndTime } from '../../app/dates/dateHelpers';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ListHeading } from '../../ui/rows/ListHeading';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { DateText } from '../../ui/text/DateText';
import type { CallEntry, CreateCallScreenModel } from './CreateCallScreenModel';

interface CallEntryRowProps {
  entry: CallEntry;
  screen: CreateCallScreenModel;
}

export const CallEntryRow = observer(({ entry, screen }: CallEntryRowProps) => {
  const { formatMessage } = useIntl();
  const { callDate, name, number, party, title } = entry;
  // Headings leave here, since they have no party to draw or call.
  if (title) {
    return <ListHeading text={formatMessage(title)} />;
  }
  // The setting hides video only for entries without a number. With a number the handler stays,
  // but `canCallWithVideo` is false, so a press starts nothing.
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
