/*
 * Lays out the welcome screen and plays its entrance once it is mounted. Three animated values
 * drive everything: one moves the logo up, one fades in the claim, buttons and footer together,
 * and one scales the buttons. They start at the state that matches the splash screen, with the
 * logo in the middle and the rest invisible, so the splash can be hidden as the animation starts.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, Platform, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { splashScreen } from '../../platform/lifecycle/splashScreen';
import { splash_screen_logo } from '../../ui/images/logo';
import { PictureView } from '../../ui/images/Picture';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { LOGO_HEIGHT, LOGO_WIDTH, middleOfScreen } from './logoPlace';

/**
 * Used both as the logo's margin and in its starting offset, so the two stay in step. With a logo
 * 200 high the centre rests at 54 + 100 = 154; if `middleOfScreen` is 400, the logo begins 246
 * lower.
 */
const LOGO_TOP = 54;

/** How far below its place the logo begins. */
const logoInitialTranslationY = middleOfScreen - (LOGO_TOP + LOGO_HEIGHT / 2);

interface WelcomeViewProps {
  /** Comes in below the logo. */
  claim: ReactNode;
  buttons: ReactNode;
  /** Stands at the bottom, under a line. */
  footer: ReactNode;
}

/** The frame of the welcome screen. It takes over from the phone's splash screen: the logo moves to its place. */
export function WelcomeView({ claim, buttons, footer }: WelcomeViewProps) {
  const { bottom } = useSafeAreaInsets();
  // Kept in state for the sake of identity: a new value at each render would restart the effect
  // below. The animation changes it without rendering the component again.
  const [logoPositionY] = useState(() => new Animated.Value(logoInitialTranslationY));
  const [textsOpacity] = useState(() => new Animated.Value(0));
  const [viewsScale] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const animation = Animated.parallel([
      move(logoPositionY, 0),
      move(textsOpacity, 1, Easing.inOut(Easing.poly(5))),
      move(viewsScale, 1),
    ]);
    animation.start();
    splashScreen.hide();
    // Ends the movement if the screen goes away within the half second.
    return () => animation.stop();
  }, [logoPositionY, textsOpacity, viewsScale]);

  return (
    <FormScrollContainer hasNavigationHeader>
      <View style={styles.background}>
        <ScreenContainer style={styles.column}>
          <View>
            <Animated.View style={[styles.logo, { transform: [{ translateY: logoPositionY }] }]}>
              <PictureView src={splash_screen_logo} style={styles.logoPicture} />
            </Animated.View>
            <Animated.View style={{ opacity: textsOpacity }}>{claim}</Animated.View>
          </View>
          <View style={[styles.controls, bottom === 0 && styles.aboveEdge]}>
            <Animated.View
              style={[styles.buttons, { opacity: textsOpacity, transform: [{ scale: viewsScale }] }]}
            >
              {buttons}
            </Animated.View>
            <Animated.View style={[styles.footer, { opacity: textsOpacity }]}>{footer}</Animated.View>
          </View>
        </ScreenContainer>
      </View>
    </FormScrollContainer>
  );
}

/**
 * Only prepares the animation; `start` on the parallel group runs it. The native driver can move
 * transforms and opacity but no layout properties, which is why the logo is shifted by
 * `translateY` and not by its margin. With the easing of the texts, opacity is still below 0.02
 * after 125 ms and reaches 0.5 at 250 ms.
 */
function move(value: Animated.Value, toValue: number, easing?: (progress: number) => number) {
  return Animated.timing(value, {
    toValue,
    duration: 500,
    useNativeDriver: Platform.OS !== 'web',
    ...(easing && { easing }),
  });
}

const styles = StyleSheet.create({
  background: { flex: 1, backgroundColor: Palette.Accent },
  column: { flex: 1, justifyContent: 'space-between' },
  logo: { alignItems: 'center', marginTop: LOGO_TOP, marginBottom: 24 },
  logoPicture: { width: LOGO_WIDTH, height: LOGO_HEIGHT },
  controls: { alignSelf: 'center', width: 327, maxWidth: '100%', marginTop: 24 },
  aboveEdge: { marginBottom: 16 },
  buttons: { gap: 12 },
  footer: {
    marginTop: 23,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.DarkBlueHalfOpacity,
  },
});
