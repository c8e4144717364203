/*
 * Draws the bar at the bottom of the main screens, with one button for each entry of the tab
 * table. The position in that table ties everything together: the selected tab, the unread counts
 * and the direction of the transition are worked out from it. The bar holds no state; a press goes
 * to the stores, and the selection changes only when new props come in.
 */
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_bell, icon_conversation, icon_csg, icon_elipses, icon_people } from '../../ui/images/icons';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { MAIN_BAR_SCREEN_INDEX } from '../navigation/routeNames';
import { NumberBadge } from './NumberBadge';
import { tabNames, unreadTab } from './texts';

interface MainBarProps {
  /**
   * Place in `TABS`, counted from 0.
   */
  selectedTabIndex: number;
  unreadNotifications: number;
  unreadCsgConversations: number;
  unreadConversations: number;
}

/** In the order of `MAIN_BAR_SCREEN_INDEX`. */
const TABS = [
  { name: 'notifications', routeName: 'Notifications', picture: icon_bell },
  { name: 'csg', routeName: 'CSG', picture: icon_csg },
  { name: 'conversations', routeName: 'Conversations', picture: icon_conversation },
  { name: 'people', routeName: 'People', picture: icon_people },
  { name: 'settings', routeName: 'Settings', picture: icon_elipses },
] as const;

/** The way between the app's five main screens. */
export function MainBar({ selectedTabIndex, ...unread }: MainBarProps) {
  const { formatMessage } = useIntl();
  // Goes by place in `TABS`: the three counts belong to the first three tabs, and a change in the
  // order there needs the same change here.
  const counts = [unread.unreadNotifications, unread.unreadCsgConversations, unread.unreadConversations];

  const onMainItemPress = (index: number) => {
    // Pressing the tab that is already open neither navigates nor marks anything as read.
    if (index === selectedTabIndex) {
      return;
    }
    const { navigationStore, notificationsStore } = StoreAwareModel.stores;
    if (index === MAIN_BAR_SCREEN_INDEX.NOTIFICATIONS) {
      // Not awaited, and its failure is dropped, so the tab opens at once whether or not the
      // marking succeeds.
      notificationsStore.markConversationAsRead().catch(() => {});
    }
    // A tab further right slides in to the left: from 2 to 3 gives 'slide-to-left', from 2 to 0
    // 'slide-to-right'.
    const transition = selectedTabIndex < index ? 'slide-to-left' : 'slide-to-right';
    navigationStore.goBackOrNavigateTo(TABS[index]!.routeName, { transition });
  };

  return (
    <ScreenContainer style={styles.bar} forceInset={{ bottom: 'always', top: 'never' }}>
      <View style={styles.tabs} accessibilityRole="tablist">
        {TABS.map(({ name, routeName, picture }, index) => {
          const isSelected = index === selectedTabIndex;
          // People and settings lie past the end of `counts` and fall back to 0, so they get
          // neither a badge nor an unread label.
          const count = counts[index] ?? 0;
          const tab = formatMessage(tabNames[routeName]);
          return (
            <View key={name}>
              <IconButton
                src={picture}
                imageStyle={isSelected && styles.selected}
                onPress={() => onMainItemPress(index)}
                accessibilityRole="tab"
                accessibilityState={{ selected: isSelected }}
                accessibilityLabel={count > 0 ? formatMessage(unreadTab, { tab, count }) : tab}
                testIdentifier={`main-bar-${name}`}
              />
              {count > 0 && (
                // A press goes through to the tab.
                <View style={styles.badge} pointerEvents="none" aria-hidden>
                  <NumberBadge number={count} />
                </View>
              )}
            </View>
          );
        })}
      </View>
    </ScreenContainer>
  );
}

/** Earlier Androids draw no shadow that could set the bar off from the screen. */
const hasNoShadows = Platform.OS === 'android' && Number(Platform.Version) < 21;

const styles = StyleSheet.create({
  bar: {
    backgroundColor: Palette.White,
    ...(hasNoShadows
      ? { borderTopWidth: 1, borderTopColor: Palette.MidGrey }
      : { boxShadow: '0px -2px 8px rgba(0, 0, 0, 0.06)' }),
  },
  tabs: { height: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-around' },
  selected: { tintColor: Palette.Accent },
  badge: { position: 'absolute', top: 2, left: 24 },
});
