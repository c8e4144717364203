/*
 * Draws the splash screen until the model is hydrated and the typeface is ready, then the app: the
 * navigator with its banners and bars, and above it the status bar's background, the modals and
 * the system dialogs. Which screen is shown, whether the bars are there and how the status bar
 * looks come from the navigation store, whose changes draw the observers anew.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenModel } from '../app/ScreenModel';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { CallTopBar } from '../calls/bar/CallTopBar';
import { NotificationBannerList } from '../notifications/banners/NotificationBannerList';
import { InitialSplashScreen } from '../onboarding/welcome/InitialSplashScreen';
import { BannerPlace } from '../shell/banners/BannerPlace';
import { ConnectionBanner } from '../shell/connection/ConnectionBanner';
import { DeepLinkService } from '../shell/links/DeepLinkService';
import { MainBar } from '../shell/mainBar/MainBar';
import { AppNavigator } from '../shell/navigation/AppNavigator';
import { SystemDialogs } from '../ui/dialogs/SystemDialogs';
import { BelowNotch } from '../ui/screens/BelowNotch';
import { Appearing } from '../ui/taps/Appearing';
import { OpenLinkContext } from '../ui/text/OpenLinkContext';
import { Palette } from '../ui/tokens/Palette';
import { useTypeface } from '../ui/tokens/typeface';
import { WorkLine } from '../ui/work/WorkLine';
import { AppRootModel } from './AppRootModel';
import { RootModals } from './RootModals';
import { routes } from './routes';

interface AppRootProps {
  /** The language's two-letter code, once it is loaded. */
  language: string | undefined;
}

/** The whole app: the screens, and what is drawn around and above them. */
export const AppRoot = observer(({ language }: AppRootProps) => {
  const root = useScreenModel(() => new AppRootModel());
  const canDrawTexts = useTypeface(language);
  // The hooks stand above this early return, since React needs the same hooks in each rendering.
  // One added below it would break when the splash screen gives way.
  if (!root.hydrated || !canDrawTexts) {
    return <InitialSplashScreen />;
  }

  return (
    <OpenLinkContext value={openLink}>
      <View style={styles.app}>
        <Screens />
        <StatusBarBackground />
        <RootModals />
        <SystemDialogs />
      </View>
    </OpenLinkContext>
  );
});

/**
 * An observer of its own, so that a change in these stores draws this part anew and not the root.
 * The unread counts are read only while the main bar is visible; otherwise their changes draw
 * nothing.
 */
const Screens = observer(() => {
  const { conversationsStore, csgConversationsStore, navigationStore, notificationsStore } =
    StoreAwareModel.stores;
  const isBelowBar =
    navigationStore.shouldShowActiveCallTopBar || navigationStore.shouldShowPoorCallConnectionTopBar;
  const moves = useMoves(isBelowBar, navigationStore.getActiveRoute().key);
  return (
    <View style={styles.app}>
      <CallTopBar />
      <BelowNotch isBelow={isBelowBar}>
        <Appearing shows={moves} style={styles.screens}>
          <AppNavigator
            routes={routes}
            navigationState={navigationStore.navigationState}
            dispatch={navigationStore.dispatch}
          />
          <BannerPlace>
            <ConnectionBanner />
            <NotificationBannerList />
          </BannerPlace>
          <WorkLine />
        </Appearing>
      </BelowNotch>
      {navigationStore.mainBarVisible && (
        <MainBar
          selectedTabIndex={navigationStore.selectedMainTabIndex}
          unreadNotifications={notificationsStore.unreadNotificationsCount}
          unreadConversations={conversationsStore.unreadConversationsCount}
          unreadCsgConversations={csgConversationsStore.unreadConversationsCount}
        />
      )}
    </View>
  );
});

/** How often a screen has moved because a call has begun or ended elsewhere, and not because the user has gone on. */
function useMoves(isBelowBar: boolean, routeKey: string): number {
  // A ref and not a state: the count is right in the very rendering that has moved, and writing it
  // asks for no further one.
  const place = useRef({ isBelowBar, routeKey, moves: 0 });
  const { current: former } = place;
  // When the bar appears over route 'a', the count goes from 0 to 1. If the key changes to 'b' in
  // the same rendering, it stays at 0, since the user has gone to another screen.
  const hasMoved = former.isBelowBar !== isBelowBar && former.routeKey === routeKey;
  place.current = { isBelowBar, routeKey, moves: former.moves + Number(hasMoved) };
  return place.current.moves;
}

/**
 * Defined once outside the component, so the context's value stays the same and its readers aren't
 * drawn anew with the root.
 */
const openLink = (url: string, onHandled?: () => void) => DeepLinkService.handleOpenLinkURL(url, onHandled);

/** The system draws only the status bar's icons, above the app's own background. */
const StatusBarBackground = observer(() => {
  const { top } = useSafeAreaInsets();
  const { statusBarBackgroundColor, statusBarStyle } = StoreAwareModel.stores.navigationStore;
  // On black the icons are light, whatever style the store gives.
  const isDark = statusBarBackgroundColor === Palette.Black;
  return (
    <>
      <StatusBar barStyle={isDark ? 'light-content' : statusBarStyle} />
      <View style={[styles.statusBar, { height: top, backgroundColor: statusBarBackgroundColor }]} />
    </>
  );
});

/**
 * The status bar's background lies over the screens without taking up room, and `pointerEvents`
 * lets touches through to them.
 */
const styles = StyleSheet.create({
  app: { flex: 1, backgroundColor: Palette.White },
  screens: { flex: 1 },
  statusBar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
