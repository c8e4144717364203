/*
 * Shows the notices as a paged list beneath a title. The screen model owns the rows and loads
 * them; the component binds them to the list, and a press on a row goes to
 * handleNotificationClick. The route's cameFromOutside decides whether a header with a back button
 * stands above; without it the title itself keeps the height of the app bar free.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { APPBAR_HEIGHT } from '../../app/appConstants';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { PagedList } from '../../ui/lists/PagedList';
import { Palette } from '../../ui/tokens/Palette';
import type { XmppNotification } from '../feed/XmppNotification';
import { handleNotificationClick } from '../openNotification';
import { notificationsListMessages } from '../texts';
import { NotificationListItem } from './NotificationListItem';
import { NotificationsScreenModel } from './NotificationsScreenModel';

/** The notices that the service has posted to the user, the newest first. */
export const NotificationsScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new NotificationsScreenModel());
  const { formatMessage } = useIntl();
  const { cameFromOutside } = navigation.params;

  return (
    <>
      {cameFromOutside && <ScreenHeader left={<HeaderButton onPress={() => navigation.goBack()} />} />}
      <View style={styles.body}>
        <PagedList
          list={screen.rows}
          renderRow={renderRow}
          keyOf={keyOf}
          rowHeight={ROW_HEIGHT}
          header={
            <ScreenTitle
              title={formatMessage(notificationsListMessages.title)}
              style={!cameFromOutside && styles.title}
            />
          }
          empty={null}
          contentStyle={styles.content}
        />
      </View>
    </>
  );
});

/**
 * The row's padding takes 24 of it, which leaves 60 for the title and two lines of text. It has to
 * change together with the styles of NotificationListItem.
 */
const ROW_HEIGHT = 84;

/**
 * Defined outside the component, these two stay the same functions from one render to the next.
 */
const keyOf = ({ messageId }: XmppNotification) => messageId;
const renderRow = ({ item }: { item: XmppNotification }) => (
  <NotificationListItem notification={item} onClick={handleNotificationClick} />
);

const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: Palette.White },
  content: { paddingBottom: 16 },
  title: { marginTop: APPBAR_HEIGHT },
});
