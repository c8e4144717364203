import { createContext, type ReactNode, useContext } from 'react';
import { Platform, StyleSheet, View, type ViewStyle } from 'react-native';
import { APPBAR_HEIGHT } from '../../app/appConstants';
import { HeaderTitle } from '../../ui/headers/HeaderTitle';
import { headerSideWidth } from '../../ui/headers/headerSideWidth';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { defaultHeaderStyle } from './headerStyles';

/** The look that the route table gives to the header of the screen around it. */
export const HeaderStyleContext = createContext<ViewStyle>(defaultHeaderStyle);

interface ScreenHeaderProps {
  /** A text, or a view that takes its place. */
  title?: ReactNode;
  left?: ReactNode;
  right?: ReactNode;
  /** On every platform. What stands at its sides may then be of any width. */
  isTitleCentred?: boolean;
}

/** The bar at the top of a screen: a back or close button, the title, and what else the screen offers. */
export function ScreenHeader({ title, left, right, isTitleCentred = false }: ScreenHeaderProps) {
  const sideWidth = headerSideWidth();
  // The iPhone centres the title in the whole bar, so one side keeps free what the other needs.
  const isCentred = Platform.OS === 'ios';
  const room = {
    left: left || (isCentred && right) ? sideWidth : 0,
    right: right || (isCentred && left) ? sideWidth : typeof title === 'string' ? 16 : 0,
  };
  return (
    <ScreenContainer style={[styles.header, useContext(HeaderStyleContext)]}>
      <View style={styles.bar}>
        <View style={[styles.left, isTitleCentred && styles.side]}>{left}</View>
        <View style={isTitleCentred ? styles.between : [styles.title, room]} pointerEvents="box-none">
          {typeof title === 'string' ? (
            <HeaderTitle text={title} hasHeaderLeft={!!left} alwaysCenterText={isTitleCentred} />
          ) : (
            title
          )}
        </View>
        <View style={[styles.right, isTitleCentred && styles.side]}>{right}</View>
      </View>
    </ScreenContainer>
  );
}

const styles = StyleSheet.create({
  /** As on each platform a header is set off from what scrolls below it. */
  header: Platform.select<ViewStyle>({
    ios: { borderBottomWidth: StyleSheet.hairlineWidth },
    android: { elevation: 4 },
    default: { borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  }),
  bar: {
    height: APPBAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  title: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' },
  /** A long button at the right needs its room in every language. */
  left: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  right: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  side: { flexGrow: 1, flexShrink: 0, minWidth: 56 },
  between: { flexShrink: 1, alignSelf: 'stretch' },
});
