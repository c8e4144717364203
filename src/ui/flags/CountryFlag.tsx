import * as pictures from 'country-flag-icons/string/1x1';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { netherlandsAntilles } from './netherlandsAntilles';

interface CountryFlagProps {
  country?: { shortCode?: string | null } | null;
  style?: StyleProp<ViewStyle>;
}

/** By two-letter code, with flags of former countries, which the package lacks. */
const flags: Record<string, string> = { ...pictures, AN: netherlandsAntilles };

/** A country's flag as a small circle. */
export const CountryFlag = observer(({ country, style }: CountryFlagProps) => {
  const flag = flags[country?.shortCode?.toUpperCase() ?? ''];
  return (
    <View style={[styles.disc, style]} aria-hidden>
      {flag && <SvgXml xml={flag} width="100%" height="100%" />}
    </View>
  );
});

const styles = StyleSheet.create({ disc: { width: 40, height: 40, borderRadius: 20, overflow: 'hidden' } });
