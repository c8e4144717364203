/*
 * Draws four rows of three keys and a last row with the call and delete buttons, and passes the
 * presses to the dial pad's model. It keeps no state and reads none of the model's observed
 * values, so it needn't be an observer.
 */
import { useIntl } from 'react-intl';
import { I18nManager, StyleSheet, Text, View } from 'react-native';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_backspace, icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { DialPadKey, dialPadKeyStyle } from './DialPadKey';
import type { DialPadScreenModel } from './DialPadScreenModel';
import { dialPadButtonNames } from './texts';

/** The characters are large already, and a key holds no more. */
const LARGEST_SCALE = 1.2;

/**
 * Each string is a row, and each character is at once the label, the spoken name and what is added
 * to the number. They also serve as React keys, so no row may repeat and no character may occur
 * twice in a row.
 */
const ROWS = ['123', '456', '789', '*0#'];

/**
 * Only 0 has a second meaning: holding it adds '+'. The model's handlers are arrow functions held
 * in fields, so they can be passed on without losing their model.
 */
export function Keypad({ screen }: { screen: DialPadScreenModel }) {
  const { formatMessage } = useIntl();
  // The empty view in the last row is as large as a key. It balances the delete key on the other
  // side, which puts the call button in the middle, under the column of 0.
  return (
    <View style={styles.keypad}>
      {ROWS.map((row) => (
        <View key={row} style={styles.row}>
          {[...row].map((character) => (
            <DialPadKey
              key={character}
              aria-label={character}
              onPress={() => screen.onKeypadAddPress(character)}
              onLongPress={character === '0' ? () => screen.onKeypadAddPress('+') : undefined}
            >
              <Text style={styles.character} maxFontSizeMultiplier={LARGEST_SCALE}>
                {character}
              </Text>
              {character === '0' && (
                <Text style={styles.plus} maxFontSizeMultiplier={LARGEST_SCALE}>
                  +
                </Text>
              )}
            </DialPadKey>
          ))}
        </View>
      ))}
      <View style={[styles.row, styles.lastRow]}>
        <View style={dialPadKeyStyle} />
        <IconButton
          rounded
          src={icon_phone}
          onPress={screen.showCallOptions}
          accessibilityLabel={formatMessage(dialPadButtonNames.call)}
          style={styles.call}
          imageStyle={styles.phone}
        />
        <DialPadKey
          aria-label={formatMessage(dialPadButtonNames.delete)}
          onPress={screen.onKeypadDeletePress}
          onLongPress={screen.onKeypadDeleteLongPress}
        >
          <PictureView src={icon_backspace} />
        </DialPadKey>
      </View>
    </View>
  );
}

/**
 * React Native mirrors 'row' in right-to-left layouts, so 'row-reverse' mirrors it back and 1, 2,
 * 3 keep their places. The last row shares this style, so delete stays on the right too. The
 * direction is read once, when the module loads.
 */
const styles = StyleSheet.create({
  keypad: { paddingHorizontal: 16, paddingBottom: 16 },
  row: {
    // Keypads read from left to right in every language.
    flexDirection: I18nManager.isRTL ? 'row-reverse' : 'row',
    justifyContent: 'space-evenly',
    alignItems: 'center',
  },
  lastRow: { marginTop: 12 },
  character: { ...Typography.Heading4, fontSize: 28, lineHeight: 34 },
  plus: { ...Typography.Small2, color: Palette.DarkGrey, lineHeight: 16 },
  call: { backgroundColor: Palette.Accent },
  phone: { tintColor: Palette.White },
});
