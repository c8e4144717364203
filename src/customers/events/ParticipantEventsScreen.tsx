/*
 * Lists a customer's events and opens the details of the one that is pressed. The model starts the
 * loading, the customer holds the result, and the pressed event travels whole in the navigation
 * parameters, so the next screen needn't look it up.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListScreen } from '../ListScreen';
import { ParticipantEventRow } from './ParticipantEventRow';
import { ParticipantEventsScreenModel } from './ParticipantEventsScreenModel';
import { participantEventsMessages } from './texts';

export const ParticipantEventsScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  const screen = useScreenModel(() => new ParticipantEventsScreenModel(navigation));
  // Until the events are loaded, the list gets undefined rows, which keeps "not known yet" apart
  // from an empty list.
  const { events, isEventsLoaded, name } = screen.customer;
  return (
    <ListScreen
      title={useIntl().formatMessage(participantEventsMessages.title)}
      subtitle={name}
      rows={isEventsLoaded ? events : undefined}
      keyOf={({ id }) => id}
      renderRow={(event) => (
        <ParticipantEventRow
          event={event}
          onPress={() => navigation.navigate('ParticipantEventDetails', { event })}
        />
      )}
      onBack={screen.goBack}
    />
  );
});
