import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { APPBAR_HEIGHT, LOAD_STATES } from '../../app/appConstants';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import type { XmppNotification } from '../feed/XmppNotification';
import { handleNotificationClick } from '../openNotification';
import { notificationsListMessages } from '../texts';
import { NotificationListItem } from './NotificationListItem';
import { NotificationsScreenModel } from './NotificationsScreenModel';

const { LOADING, NOT_LOADED } = LOAD_STATES;

/** The notices that the service has posted to the user, the newest first. */
export const NotificationsScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new NotificationsScreenModel());
  const { formatMessage } = useIntl();
  const { renderedXmppNotifications, xmppNotificationsLoadingState: state } =
    StoreAwareModel.stores.notificationsStore;
  const isLoading = state === LOADING || state === NOT_LOADED;

  const { isOverForm } = navigation.params;

  return (
    <>
      {isOverForm && <ScreenHeader left={<HeaderButton onPress={() => navigation.goBack()} />} />}
      <LegendList
        data={isLoading ? NO_ROWS : renderedXmppNotifications}
        renderItem={renderRow}
        keyExtractor={keyOf}
        ListHeaderComponent={
          <ScreenTitle
            title={formatMessage(notificationsListMessages.title)}
            style={!isOverForm && styles.title}
          />
        }
        ListEmptyComponent={isLoading ? <ProgressView style={styles.progress} /> : undefined}
        estimatedItemSize={ESTIMATED_HEIGHT}
        recycleItems={false}
        onEndReached={screen.onListEndReached}
        onEndReachedThreshold={0.15}
        style={styles.list}
        contentContainerStyle={styles.content}
      />
    </>
  );
});

const ESTIMATED_HEIGHT = 84;
const NO_ROWS: readonly XmppNotification[] = [];

const keyOf = ({ messageId }: XmppNotification) => messageId;
const renderRow = ({ item }: { item: XmppNotification }) => (
  <NotificationListItem notification={item} onClick={handleNotificationClick} />
);

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: Palette.White },
  content: { paddingBottom: 16 },
  title: { marginTop: APPBAR_HEIGHT },
  progress: { marginTop: 48 },
});
