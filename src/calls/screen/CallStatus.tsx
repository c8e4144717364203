import { Text } from 'react-native';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { callStyles } from './callStyles';

/** How a call stands, also for those who only hear it. */
export function CallStatus({ text }: { text: string }) {
  useAnnouncement(text);
  return <Text style={callStyles.status}>{text}</Text>;
}
