/*
 * Offers calling over the internet or over the mobile network as two rows, one of which can be
 * checked. The mark is read from `callsStore.defaultCallMode` and a press writes the same field,
 * so the observer redraws the marks by itself.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CALL_MODES } from '../../calls/callConstants';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage } from '../SettingsPage';
import { callMethodMessages as texts } from './texts';

const methods = [
  { text: texts.internet, mode: CALL_MODES.WEBRTC },
  { text: texts.mobile, mode: CALL_MODES.MOBILE },
];

export const CallMethodScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { callsStore } = StoreAwareModel.stores;
  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      subtitle={formatMessage(texts.subtitle)}
    >
      {methods.map(({ text, mode }) => (
        <ListRow
          key={mode}
          text={formatMessage(text)}
          selectable="check"
          checked={callsStore.defaultCallMode === mode}
          onPress={() => {
            // The press takes effect at once: there is no save step, and the page stays open.
            callsStore.defaultCallMode = mode;
          }}
        />
      ))}
    </SettingsPage>
  );
});
