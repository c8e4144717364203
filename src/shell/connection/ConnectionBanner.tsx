/*
 * Turns the state of the connection into a coloured banner with a header, for some states a body
 * or a link to reconnect, and a button to close it. A table gives the notice for a state, and the
 * component decides whether it may be seen on the current view. Pressing the link or the button
 * calls ConnectionStore, and its changed state draws the banner again. On screens that are full
 * below the header the banner goes once it has been read.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { type MessageDescriptor, useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { ConnectionDisplayState, ConnectionStore } from '../../app/connection/ConnectionStore';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_close } from '../../ui/images/icons';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { Overlay } from '../../ui/taps/Overlay';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { useGivesWay } from '../banners/useGivesWay';
import type { Banner } from '../banners/whenRead';
import { connectionBannerMessages as texts } from './texts';

interface Notice {
  color: string;
  header: MessageDescriptor;
  body?: MessageDescriptor;
  /** A body whose middle part reconnects when it is pressed. */
  reconnectBody?: [before: MessageDescriptor, link: MessageDescriptor, after: MessageDescriptor];
}

/**
 * Shared by DISCONNECTED and ERROR, which differ only in the header.
 */
const lost: Notice = {
  color: Palette.AlertRed,
  header: texts.disconnectedHeader,
  reconnectBody: [texts.disconnectedBodyPart0, texts.disconnectedBodyPart1, texts.disconnectedBodyPart2],
};

/**
 * The Record type makes the compiler ask for an entry for each state, so a new one can't be
 * forgotten; undefined means that there is nothing to say.
 */
const notices: Record<ConnectionDisplayState, Notice | undefined> = {
  NONE: undefined,
  DISCONNECTED: lost,
  // There is no session yet that could be connected again; the sign-in itself goes on trying.
  TOO_LONG_LOGIN: { color: Palette.AlertRed, header: texts.disconnectedHeader, body: texts.reconnectingBody },
  RECONNECTING: {
    color: Palette.Orange,
    header: texts.reconnectingHeader,
    body: texts.reconnectingBody,
  },
  RECONNECTED: { color: Palette.Accent, header: texts.reconnectedHeader },
  ERROR: { ...lost, header: texts.errorHeader },
  OFFLINE: {
    color: Palette.AlertRed,
    header: texts.offlineHeader,
    reconnectBody: [texts.offlineBodyPart0, texts.offlineBodyPart1, texts.offlineBodyPart2],
  },
};

/** Says over every screen of a signed-in user that the connection is lost, or back; to others only why they wait. */
export const ConnectionBanner = observer(() => {
  const { formatMessage } = useIntl();
  const state = ConnectionStore.connectionDisplayState;
  const notice = notices[state];
  // On a view for users who aren't signed in, DISCONNECTED stays hidden while TOO_LONG_LOGIN may
  // show. If connectionErrorBoxCanBeVisible is false, both are hidden.
  const isHidden =
    !ConnectionStore.connectionErrorBoxCanBeVisible ||
    (StoreAwareModel.stores.navigationStore.isOneOfUnauthorizedView &&
      state !== ConnectionDisplayState.TOO_LONG_LOGIN);
  // The early return below narrows notice to a defined value through this constant, so the test of
  // notice has to stay in it.
  const isShown = !!notice && !isHidden;
  // This and the hooks below run before the early return, because React needs the same hooks in
  // the same order at each render.
  useAnnouncement(isShown ? formatMessage(notice.header) : '');
  const banner = useRef<Banner>(null);
  // A change of state starts the reading time anew, so a banner that has given way comes back for
  // the new notice.
  const givesWay = useGivesWay(banner, state);
  if (!isShown || givesWay) {
    return null;
  }
  const { color, header, body, reconnectBody } = notice;
  return (
    <Overlay ref={banner} shows={state} style={[styles.banner, { backgroundColor: color }]}>
      <View style={styles.texts}>
        <Text style={styles.header}>{formatMessage(header)}</Text>
        {body && <Text style={styles.body}>{formatMessage(body)}</Text>}
        {reconnectBody && (
          <Text style={styles.body}>
            {formatMessage(reconnectBody[0])}{' '}
            <Text role="link" style={styles.link} onPress={() => ConnectionStore.reconnectIfNeeded()}>
              {formatMessage(reconnectBody[1])}
            </Text>{' '}
            {formatMessage(reconnectBody[2])}
          </Text>
        )}
      </View>
      <IconButton
        src={icon_close}
        imageStyle={styles.close}
        accessibilityLabel={formatMessage(commonMessages.close)}
        onPress={() => ConnectionStore.closeNotice()}
      />
    </Overlay>
  );
});

/**
 * The link has the colour Accent, which is also the background of RECONNECTED, so a reconnectBody
 * in that notice would hardly be seen.
 */
const styles = StyleSheet.create({
  banner: { flexDirection: 'row', alignItems: 'center', padding: 16 },
  texts: { flex: 1, marginRight: 16 },
  header: { ...Typography.Small3, color: Palette.White },
  body: { ...Typography.Small2, color: Palette.White },
  link: { color: Palette.Accent, textDecorationLine: 'underline' },
  close: { width: 16, height: 16, tintColor: Palette.White },
});
