/*
 * Renders the press targets and header parts of the UI kit in fixed states, grouped into titled
 * Sections so that variants can be compared by eye. Nothing here holds state: each variant is
 * written out as literal props, and the handlers that are passed do nothing. Data flows one way,
 * from the icons, sample strings and palette through props into the components. A new variant is
 * added as another element in its Section, inside States if it should share a wrapped row with its
 * neighbours.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../buttons/Button';
import { IconButton } from '../buttons/IconButton';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { HeaderButton } from '../headers/HeaderButton';
import { HeaderSearchButton } from '../headers/HeaderSearchButton';
import { HeaderTitle } from '../headers/HeaderTitle';
import { ScreenTitle } from '../headers/ScreenTitle';
import { icon_add, icon_bell, icon_dialpad, icon_phone, icon_video } from '../images/icons';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { Section, States } from './Section';
import { LONG_TEXT, RIGHT_TO_LEFT } from './samples';

/**
 * One shared handler without any effect, so that the samples can be pressed freely. Where a sample
 * leaves out onPress, as the disabled and loading Buttons do, the component is shown without a
 * handler, which is a case of its own.
 */
const press = () => {};

/**
 * Returns a fragment, so the four Sections become direct children of whatever container the caller
 * puts them in.
 */
export function ButtonsGallery() {
  // The two Buttons with LONG_TEXT differ just in truncateText, so the effect of that prop can be
  // seen one under the other. The round IconButtons come from a tuple marked "as const", which
  // keeps each size a literal type instead of a plain string. For small, medium and semiLarge the
  // icons are video, dialpad and video. The size is also the key, so the entries of the tuple must
  // stay distinct.
  return (
    <>
      <Section title="PlatformTouchable">
        <PlatformTouchable onPress={press}>
          <View style={styles.touchable}>
            <Text style={Typography.Regular1}>Press anywhere on this</Text>
          </View>
        </PlatformTouchable>
      </Section>
      <Section title="Button">
        <Button title="Main action" componentStyle="success" onPress={press} />
        <Button title="Delete everything" componentStyle="error" onPress={press} />
        <Button title="Plain" textStyle={styles.accent} onPress={press} />
        <Button title="Disabled" componentStyle="success" disabled />
        <Button title="Disabled, plain" disabled />
        <Button title="Busy" componentStyle="success" loading />
        <Button title="Busy" loading loadingInColor />
        <Button
          title="With an icon"
          componentStyle="success"
          iconWithText
          iconSrc={icon_phone}
          onPress={press}
        />
        <Button title={LONG_TEXT} componentStyle="success" truncateText onPress={press} />
        <Button title={LONG_TEXT} componentStyle="success" onPress={press} />
        <States>
          <Button
            title="Floating"
            floating
            textStyle={styles.accent}
            style={styles.floating}
            onPress={press}
          />
          <Button
            title="Small"
            extendedHitSlop
            textStyle={styles.accent}
            style={styles.small}
            onPress={press}
          />
        </States>
      </Section>
      <Section title="IconButton">
        <States>
          <IconButton src={icon_add} accessibilityLabel="Add" onPress={press} />
          <IconButton src={icon_add} accessibilityLabel="Add, disabled" disabled onPress={press} />
          <IconButton src={icon_add} accessibilityLabel="Add, busy" loading loadingInColor onPress={press} />
          <IconButton src={icon_add} />
          <IconButton
            src={icon_bell}
            accessibilityLabel="News"
            hasUnreadDot
            unreadDotContainerStyle={styles.unreadDot}
            onPress={press}
          />
          <IconButton
            src={icon_bell}
            accessibilityLabel="News, 120"
            badgeNumber={120}
            badgeStyle={styles.badge}
            onPress={press}
          />
        </States>
        <States>
          {(['small', 'medium', 'semiLarge'] as const).map((size) => (
            <IconButton
              key={size}
              src={size === 'medium' ? icon_dialpad : icon_video}
              accessibilityLabel={`Round, ${size}`}
              rounded
              roundedSize={size}
              style={styles.round}
              onPress={press}
            />
          ))}
        </States>
      </Section>
      <Section title="Headers">
        <View style={styles.header}>
          <HeaderButton />
          <HeaderTitle text="Back" hasHeaderLeft />
        </View>
        <View style={styles.header}>
          <HeaderButton icon="close" shouldDisplayUnreadDot unreadDotContainerStyle={styles.unreadDot} />
          <HeaderTitle text={LONG_TEXT} hasHeaderLeft headerRightWidth={96} />
        </View>
        <View style={styles.header}>
          <HeaderSearchButton text="Search" onPress={press} />
        </View>
        <View style={styles.header}>
          <HeaderTitle text={RIGHT_TO_LEFT} alwaysCenterText />
        </View>
        <ScreenTitle title="What is your name?" subtitle="Your colleagues see it beside your messages" />
        <ScreenTitle title={LONG_TEXT} smallerTitleSize />
      </Section>
    </>
  );
}

/**
 * The unread dot and the badge are positioned absolutely, so they take no room in the layout, and
 * their offsets count from the edges of their parent. The dot is held 8 from the top and right.
 * The badge is held by its left edge at 28, so a longer number such as 120 grows to the right. A
 * header is a row 56 high, its bottom border included.
 */
const styles = StyleSheet.create({
  touchable: { padding: 16, borderRadius: 3, backgroundColor: Palette.LightGrey },
  accent: { color: Palette.Accent },
  floating: { height: 48, paddingHorizontal: 16 },
  small: { height: 32 },
  unreadDot: { position: 'absolute', top: 8, right: 8 },
  badge: { position: 'absolute', top: 2, left: 28, color: Palette.AlertRed },
  round: { backgroundColor: Palette.White },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 56,
    borderBottomWidth: 1,
    borderBottomColor: Palette.MidGrey,
  },
});
