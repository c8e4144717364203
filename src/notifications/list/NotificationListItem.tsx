/*
 * Draws one notice as a row: an icon on a coloured ground, the title with its date, and at most
 * two lines of text. The row keeps no state of its own. It reads the notice inside an observer, so
 * it is drawn anew when isUnread changes, and it hands the notice to onClick when it is pressed.
 * Whether the notice is unread shows in the typography and in the label for screen readers.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN, SMALL_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { noticeIcons } from '../feed/noticeIcons';
import type { XmppNotification } from '../feed/XmppNotification';

interface NotificationListItemProps {
  notification: XmppNotification;
  /**
   * Gets the notice itself, so that one function can serve all rows.
   */
  onClick: (notification: XmppNotification) => void;
}

export const NotificationListItem = observer(({ notification, onClick }: NotificationListItemProps) => {
  const { formatMessage } = useIntl();
  const { criticality, iconName, isUnread, text, timestamp, title } = notification;
  // The name comes with the notice; without one, or with one that the map doesn't hold, the icon's
  // column stays empty.
  const icon = noticeIcons.get(iconName);
  // One style for the date and the text, so that both change together when the notice is read.
  const small = isUnread ? styles.unread : styles.read;
  return (
    <PlatformTouchable onPress={() => onClick(notification)}>
      <View style={styles.row}>
        <View style={styles.icon}>
          {icon && (
            <IconAvatar
              src={icon}
              size="small"
              randomColor={false}
              style={{ backgroundColor: colorOf(criticality) }}
              imageStyle={styles.picture}
            />
          )}
        </View>
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text
              style={[styles.title, isUnread && Typography.Regular3]}
              numberOfLines={1}
              accessibilityLabel={
                isUnread ? formatMessage(commonMessages.unread, { name: title ?? '' }) : undefined
              }
            >
              {title}
            </Text>
            <DateText date={timestamp} dateFormatter={getDisplayDate} style={small} />
          </View>
          {!!text && (
            <Text style={small} numberOfLines={2}>
              {text}
            </Text>
          )}
        </View>
      </View>
    </PlatformTouchable>
  );
});

/**
 * Only "critical" and "high" have a colour of their own. "normal", undefined and values unknown
 * here fall to the default.
 */
function colorOf(criticality: string | undefined): string {
  switch (criticality) {
    case 'critical':
      return Palette.AlertRed;
    case 'high':
      return Palette.Orange;
    default:
      return Palette.LightBlue;
  }
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    gap: 12,
    paddingHorizontal: PAGE_MARGIN,
    paddingVertical: 12,
    backgroundColor: Palette.White,
  },
  /** Also without an icon, so that all texts begin below each other. */
  icon: { width: SMALL_SIZE },
  picture: { tintColor: Palette.White },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  title: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  read: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  unread: { ...Typography.Small3, textAlign: 'left' },
});
