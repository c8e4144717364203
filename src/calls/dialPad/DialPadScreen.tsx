/*
 * Lays out the number being typed, its price, the people whose numbers match and the keypad. The
 * state lives in one DialPadScreenModel, which is handed to the parts; they call its handlers, and
 * the observers among them render again when a value they read changes. Scrolling the list hides
 * the keypad, and a floating button in its place brings it back. The call button of the keypad
 * only opens the options dialog, which gets the number from here.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { FlatList, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_settings } from '../../ui/images/icons';
import { useKeptInSight } from '../../ui/screens/keptInSight';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { CallOptionsDialog } from '../options/CallOptionsDialog';
import { DialPadListItem } from './DialPadListItem';
import { DialPadScreenModel } from './DialPadScreenModel';
import { Keypad } from './Keypad';
import { KeypadButton } from './KeypadButton';
import { dialPadButtonNames } from './texts';

/** Keeps the line free until there is one. The browser would drop an ordinary space. */
const NO_PRICE = '\u00a0';

export const DialPadScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new DialPadScreenModel(navigation));
  const { formatMessage } = useIntl();

  // The dialog stands beside the screen's container and is shown by a flag of the model. Its
  // onClose goes straight to the model's handler, whose optional argument decides whether the
  // number is cleared, so wrapping it in a function without arguments would lose that.
  return (
    <>
      <ScreenHeader
        left={<HeaderButton icon="close" onPress={() => navigation.goBack()} />}
        right={
          <IconButton
            src={icon_settings}
            onPress={screen.onOpenSettingsPress}
            accessibilityLabel={formatMessage(dialPadButtonNames.settings)}
          />
        }
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <View ref={useKeptInSight()} style={styles.dialled}>
          <Text style={styles.number} numberOfLines={3}>
            {screen.number || ' '}
          </Text>
          <Text style={styles.price} numberOfLines={1}>
            {screen.price || NO_PRICE}
          </Text>
        </View>
        <MatchingPeople screen={screen} />
        {screen.keypadVisible ? (
          // In a very low window it would end below the edge.
          <ScrollView alwaysBounceVertical={false} style={styles.keypad}>
            <Keypad screen={screen} />
          </ScrollView>
        ) : (
          <KeypadButton onPress={screen.onKeypadToggle} style={styles.keypadButton} />
        )}
      </ScreenContainer>
      <CallOptionsDialog
        navigate={navigation.navigate}
        phoneNumber={screen.number}
        visible={screen.callOptionsDialogVisible}
        isFromDialpad
        onClose={screen.onCallOptionsDialogClose}
      />
    </>
  );
});

/**
 * An observer of its own, because it reads the number and the matches but not the price: when only
 * a price arrives, the screen renders again and this list doesn't.
 */
const MatchingPeople = observer(({ screen }: { screen: DialPadScreenModel }) => (
  <FlatList
    // Another number begins at the top again, which is no scroll of the user's.
    key={screen.number}
    data={screen.peopleMatchingNumber}
    renderItem={({ item }) => (
      <DialPadListItem row={item} prefix={screen.number} onPress={screen.onListItemPress} />
    )}
    onScroll={screen.onNumberListScroll}
    scrollEventThrottle={16}
    style={styles.list}
    contentContainerStyle={styles.people}
  />
));

/**
 * With flexShrink 0 the number and price stay whole when height is short, and the keypad scrolls
 * instead. Its flexGrow 0 undoes the growth a ScrollView has by default, which would otherwise
 * share the free height with the list.
 */
const styles = StyleSheet.create({
  dialled: { flexShrink: 0 },
  number: { ...Typography.Heading0, textAlign: 'center', paddingHorizontal: PAGE_MARGIN },
  price: {
    ...Typography.Small2,
    color: Palette.DarkGrey,
    textAlign: 'center',
    marginVertical: 4,
  },
  /** It takes what the keypad leaves. */
  list: { flex: 1 },
  people: { paddingBottom: 16 },
  keypad: { flexGrow: 0 },
  keypadButton: { alignSelf: 'center' },
});
