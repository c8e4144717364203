/*
 * Lists the user's calls, the active one first and the held ones below under a heading of their
 * own. The calls come straight from callsStore, which the observer follows, so rows appear, move
 * and vanish as calls change state. A press closes this screen and leaves the rest to
 * CallUiManager.returnTo, which shows the call, has the store switch to it and handles a failure.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { MovingRow, MovingRows } from '../../ui/taps/MovingRows';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { CallUiManager } from '../bar/CallUiManager';
import type { Call } from '../call/Call';
import { ActiveCallRow } from './ActiveCallRow';
import { activeCallsMessages } from './texts';

/** The active call and those on hold. Pressing one on hold swaps the two. */
export const ActiveCallsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { callsStore } = StoreAwareModel.stores;
  const { activeCall, callsOnHold } = callsStore;
  // Follows the order in which the rows are drawn below, since MovingRows gets its ids from it.
  // With A active and B and C on hold it is A, B, C; without an active call it is B, C.
  const rows = activeCall ? [activeCall, ...callsOnHold] : callsOnHold;
  const onCallPressed = (call: Call) => {
    // The call screen that may lie below shows this call then, and not the former one again when this one is over.
    navigation.goBack();
    // returnTo looks at the active route to choose between opening a call screen and giving the
    // present one another callId, so this screen has to be left first.
    return CallUiManager.returnTo(call);
  };

  return (
    <FormScrollContainer header={<HeaderButton icon="close" onPress={() => navigation.goBack()} />}>
      <ScreenTitle title={formatMessage(activeCallsMessages.header)} />
      <MovingRows ids={rows.map(({ id }) => id)}>
        {activeCall && (
          <MovingRow id={activeCall.id}>
            <ActiveCallRow call={activeCall} onPress={onCallPressed} />
          </MovingRow>
        )}
        {callsOnHold.length > 0 && (
          <Text accessibilityRole="header" style={styles.label}>
            {formatMessage(activeCallsMessages.callsOnHold)}
          </Text>
        )}
        {callsOnHold.map((call) => (
          <MovingRow key={call.id} id={call.id}>
            <ActiveCallRow call={call} onPress={onCallPressed} />
          </MovingRow>
        ))}
      </MovingRows>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  label: { ...Typography.Small3, color: Palette.DarkGrey, paddingHorizontal: 16, paddingTop: 24 },
});
