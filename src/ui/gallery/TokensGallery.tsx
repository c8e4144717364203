/*
 * Draws the design tokens straight from their modules. Colours, text styles and icons are listed
 * with Object.entries, so a new entry shows up here without a change to this code. Just the logo
 * is named by hand.
 */
import { StyleSheet, Text, View } from 'react-native';
import * as icons from '../images/icons';
import { splash_screen_logo } from '../images/logo';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { Section, States } from './Section';

export function TokensGallery() {
  // The icons come from a namespace import, so each export of that module ends up in PictureView
  // and has to be a picture. The sample text adds letters such as Ä and ї, which show how a
  // typeface copes with accents and Cyrillic.
  return (
    <>
      <Section title="Colours">
        <States>
          {Object.entries(Palette).map(([name, color]) => (
            <View key={name} style={styles.color}>
              <View style={[styles.swatch, { backgroundColor: color }]} />
              <Text style={Typography.ExtraSmall2}>{name}</Text>
            </View>
          ))}
        </States>
      </Section>
      <Section title="Texts">
        {Object.entries(Typography).map(([name, style]) => (
          <Text key={name} style={style}>
            {name} Ägypten, Київ
          </Text>
        ))}
      </Section>
      <Section title="Pictures">
        <States>
          <PictureView src={splash_screen_logo} style={{ width: 96 }} />
          {Object.entries(icons).map(([name, icon]) => (
            <View key={name} style={styles.dark}>
              <PictureView src={icon} style={{ tintColor: Palette.White }} />
            </View>
          ))}
        </States>
      </Section>
    </>
  );
}

/**
 * The icons are tinted white, so they need the dark ground. The swatch's border keeps a colour
 * visible that is close to the page's own.
 */
const styles = StyleSheet.create({
  color: { width: 104, gap: 4, alignSelf: 'flex-start' },
  swatch: { height: 32, borderRadius: 3, borderWidth: 1, borderColor: Palette.MidGrey },
  dark: { padding: 8, borderRadius: 3, backgroundColor: Palette.DarkBlue },
});
