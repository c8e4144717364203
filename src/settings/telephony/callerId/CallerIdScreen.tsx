/*
 * Offers two rows that lead to the caller ID settings for outgoing and for incoming calls. It
 * loads and stores nothing itself, so it needs neither a model nor a loading state.
 */
import { useIntl } from 'react-intl';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../../ui/rows/ListRow';
import { SettingsPage } from '../../SettingsPage';
import { callerIdMessages as texts } from './texts';

export function CallerIdScreen({ navigation }: ScreenProps) {
  const { formatMessage } = useIntl();
  return (
    <SettingsPage navigation={navigation} title={formatMessage(texts.title)}>
      <ListRow text={formatMessage(texts.outgoing)} onPress={() => navigation.navigate('CallerIdOutgoing')} />
      <ListRow text={formatMessage(texts.incoming)} onPress={() => navigation.navigate('CallerIdIncoming')} />
    </SettingsPage>
  );
}
