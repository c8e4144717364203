import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { SIDE_SPACE } from './layout';
import { MessageBox, type MessageBoxProps } from './MessageBox';

interface MessageItemProps extends MessageBoxProps {
  /** By archive id, as the platform has reported them. */
  messageTextWidths: ReadonlyMap<string, number>;
}

/** One message in a list. */
export const MessageItem = observer(({ messageTextWidths, ...box }: MessageItemProps) => (
  <View style={styles.item}>
    <MessageBox {...box} messageTextWidth={messageTextWidths.get(box.message.archiveId!)} />
  </View>
));

const styles = StyleSheet.create({ item: { paddingHorizontal: SIDE_SPACE, paddingTop: 2 } });
