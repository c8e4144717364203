/*
 * Chooses between a warning about a poor connection, nothing at all, and a pressable bar with the
 * duration of a call or the number of calls. navigationStore decides which of them applies, and
 * its warning goes first. callsStore supplies the numbers, and a press is left to CallUiManager.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { callStyles } from '../screen/callStyles';
import { callMessages } from '../screen/texts';
import { CallUiManager } from './CallUiManager';

/** Stands above the screens while a call goes on, and leads back to it. On the call's own screen it warns. */
export const CallTopBar = observer(() => {
  const { formatMessage } = useIntl();
  const { callsStore, navigationStore } = StoreAwareModel.stores;
  if (navigationStore.shouldShowPoorCallConnectionTopBar) {
    // Drawn without a touchable, unlike the bar below, so a press on the warning leads nowhere.
    return bar(
      formatMessage(callMessages.callTopBarPoorConnection),
      callStyles.callTopBarContainerPoorConnection,
    );
  }
  if (!navigationStore.shouldShowActiveCallTopBar) {
    return null;
  }
  const { activeCall, areAllCallsOnHold, callsOnHold, unansweredCall } = callsStore;
  // An unanswered call hides the held ones from the count unless a call is active. One active and
  // two held give 2 + 1 = 3; two held and one unanswered without an active call give 1, so the bar
  // shows a time.
  const callsNumber = activeCall || !unansweredCall ? callsOnHold.length + Number(!!activeCall) : 1;
  // The assertion relies on the check above: the bar may be asked for only while an active,
  // unanswered or held call exists.
  const time = getDisplayDuration((activeCall ?? unansweredCall ?? callsOnHold[0]!).duration);
  return (
    <PlatformTouchable onPress={CallUiManager.onActiveCallTopBarPress}>
      {bar(
        callsNumber > 1
          ? formatMessage(callMessages.callTopBarMultipleActive, { callsNumber })
          : formatMessage(callMessages.callTopBarActive, { time }),
        areAllCallsOnHold && callStyles.callTopBarContainerAllCallsOnHold,
      )}
    </PlatformTouchable>
  );
});

/** Its colour reaches up under the status bar. No component: a touchable needs the view itself. */
const bar = (text: string, style: StyleProp<ViewStyle>) => (
  <ScreenContainer style={[callStyles.callTopBarPlace, style]}>
    <View style={callStyles.callTopBarContainer}>
      <Text style={callStyles.callTopBarText}>{text}</Text>
    </View>
  </ScreenContainer>
);
