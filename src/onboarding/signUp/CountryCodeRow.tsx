/*
 * Draws one country as a touchable row, with its phone code before its name. The row holds no
 * state: the caller binds the country to `onClick`, which takes no argument.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { Country } from '../../app/location/Country';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';

interface CountryCodeRowProps {
  country: Country;
  onClick: () => void;
}

export function CountryCodeRow({ country, onClick }: CountryCodeRowProps) {
  return (
    <PlatformTouchable onPress={onClick}>
      <View style={styles.row}>
        <Text numberOfLines={1} style={styles.code}>
          +{country.phoneCode}
        </Text>
        <Text numberOfLines={1} style={styles.name}>
          {country.name}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

/**
 * The fixed width of `code` makes the names line up, whether the code is +1 or +421. `name` takes
 * the remaining width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: PAGE_MARGIN, gap: 16 },
  code: { ...Typography.Regular1, color: Palette.DarkGrey, width: 64 },
  name: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
});
