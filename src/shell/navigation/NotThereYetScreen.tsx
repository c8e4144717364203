/*
 * Shows a notice under the tab's name, or alone where the route has none, with a button whose
 * action depends on whether anything lies below this screen in the stack.
 */
import { type MessageDescriptor, useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { tabNames } from '../mainBar/texts';
import { FIRST_LOGGED_ROUTE_NAME } from './routeNames';
import type { ScreenProps } from './ScreenNavigation';
import { navigationMessages } from './texts';

/** Stands in for the screens that are still to be built, and leads back from them. */
export function NotThereYetScreen({ navigation }: ScreenProps) {
  const { formatMessage } = useIntl();
  const { navigationStore } = StoreAwareModel.stores;
  // With nothing below the active route, `getPreviousRoute()` returns that route itself, so equal
  // keys mean there is nowhere to go back to.
  const isOnly = navigationStore.getPreviousRoute().key === navigation.key;
  // A lone first screen gets no button, as a reset could lead straight back to it. Any other lone
  // screen resets.
  const isFirst = isOnly && (['Initial', FIRST_LOGGED_ROUTE_NAME] as string[]).includes(navigation.routeName);
  // Undefined for routes that are not tabs; the notice then moves up into the title and the
  // subtitle stays empty.
  const name = (tabNames as Record<string, MessageDescriptor>)[navigation.routeName];
  const notice = formatMessage(navigationMessages.notThereYet);
  return (
    <ScreenContainer>
      <View style={styles.content}>
        <ScreenTitle smallerTitleSize title={name ? formatMessage(name) : notice} subtitle={name && notice} />
        {!isFirst && (
          <Button
            componentStyle="success"
            title={formatMessage(navigationMessages.goBack)}
            onPress={() => (isOnly ? navigationStore.reset() : navigation.goBack())}
          />
        )}
      </View>
    </ScreenContainer>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, justifyContent: 'center', gap: 24, paddingHorizontal: 24 },
});
