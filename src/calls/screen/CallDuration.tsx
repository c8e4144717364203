import { observer } from 'mobx-react-lite';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import type { Call } from '../call/Call';

/** The running clock, apart from the rest, so that it redraws nothing else. */
export const CallDuration = observer(({ call, style }: { call: Call; style?: StyleProp<TextStyle> }) => (
  <Text style={style}>{getDisplayDuration(call.duration)}</Text>
));
