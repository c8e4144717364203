/*
 * Lists the sections of the call settings; each row leads to the route beside its text.
 */
import { useIntl } from 'react-intl';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage } from '../SettingsPage';
import { callsSettingsMessages as texts } from './texts';

/**
 * `as const` keeps every route a literal type instead of a plain string, which lets `navigate` be
 * checked against known names.
 */
const rows = [
  { text: texts.incomingCalls, route: 'IncomingCallsSettings' },
  { text: texts.callerId, route: 'CallerId' },
  { text: texts.callMethod, route: 'CallMethod' },
  { text: texts.voicemail, route: 'VoicemailSettings' },
  { text: texts.advancedSettings, route: 'AdvancedCallsSettings' },
] as const;

/**
 * It reads no store, so it needs no `observer`.
 */
export function CallsSettingsScreen({ navigation }: ScreenProps) {
  const { formatMessage } = useIntl();
  return (
    <SettingsPage navigation={navigation} title={formatMessage(texts.title)}>
      {rows.map(({ text, route }) => (
        <ListRow key={route} text={formatMessage(text)} onPress={() => navigation.navigate(route)} />
      ))}
    </SettingsPage>
  );
}
