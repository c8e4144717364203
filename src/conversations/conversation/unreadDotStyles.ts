import { StyleSheet } from 'react-native';

/** The position of the unread dot on a header's icon. */
export const unreadDotStyles = StyleSheet.create({
  infoIconUnreadDot: { position: 'absolute', right: 8, bottom: 10 },
});
