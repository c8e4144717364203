/*
 * Draws a header with a close button, a search field and a button that opens the dial pad as a
 * modal. The component keeps no state and reads no store. Both ways out go through the navigation
 * prop: goBack for the close button, navigate for the keypad. The container below the header takes
 * the safe-area inset at the bottom only.
 */
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { KeypadButton } from '../dialPad/KeypadButton';
import { addToCallMessages } from './texts';

/** Only leads to the dial pad: its search finds nothing. */
export function AddToCallScreen({ navigation }: ScreenProps) {
  const { formatMessage } = useIntl();
  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(addToCallMessages.title)}
        left={<HeaderButton icon="close" onPress={() => navigation.goBack()} />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <SearchInput
          displaySearchIcon
          placeholder={formatMessage(addToCallMessages.searchPlaceholder)}
          onTextUpdate={() => {}}
          onTextClear={() => {}}
          containerStyle={styles.search}
        />
        <KeypadButton
          onPress={() => navigation.navigate('DialPad', { transition: 'modal' })}
          style={styles.keypadButton}
        />
      </ScreenContainer>
    </>
  );
}

const styles = StyleSheet.create({
  search: { paddingHorizontal: 16, paddingVertical: 8 },
  keypadButton: { right: 24 },
});
