import { StyleSheet } from 'react-native';

/** Where the unread dot of a header's icon stands. */
export const unreadDotStyles = StyleSheet.create({
  infoIconUnreadDot: { position: 'absolute', right: 8, bottom: 10 },
});
