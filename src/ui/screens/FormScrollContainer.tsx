import {
  type ComponentRef,
  memo,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { APPBAR_HEIGHT, HEADER_HEIGHT, isIPhoneX, STATUSBAR_HEIGHT } from '../../app/appConstants';
import { Palette } from '../tokens/Palette';
import { KeyboardSpacer } from './KeyboardSpacer';
import { useKeptInSight } from './keptInSight';

type ScrollArea = ComponentRef<typeof ScrollView>;

/** Methods for the screen that uses the container. */
export interface FormScroll {
  scrollTo(y: number): void;
  scrollToEnd(): void;
}

interface FormScrollContainerProps {
  children: ReactNode;
  /** A row at the top of the content: a back button at the left, others at the right. */
  header?: ReactNode;
  /** The navigator draws the screen's header, so the container has none and starts below it. */
  hasNavigationHeader?: boolean;
  /** Below the scrolling content, and above the keyboard. */
  footer?: ReactNode;
  /** The form's error message, at the bottom of the screen or above the keyboard. */
  validationLayout?: ReactNode;
  /** Starts at the end of the content, like a list of messages. Scroll offsets count from there. */
  stickToBottom?: boolean;
  /** Called with each scroll event at the end of the content. */
  onEndReached?: () => void;
  setRef?: (scrollView: ScrollArea | null) => void;
  ref?: Ref<FormScroll>;
}

/** The frame of every form: it scrolls, and makes room for the keyboard. */
export const FormScrollContainer = memo(
  ({
    children,
    header,
    hasNavigationHeader = false,
    footer,
    validationLayout,
    stickToBottom = false,
    onEndReached,
    setRef,
    ref,
  }: FormScrollContainerProps) => {
    const scrollView = useRef<ScrollArea>(null);
    const footerBox = useKeptInSight(!!footer);
    const { bottom } = useSafeAreaInsets();
    useImperativeHandle(ref, () => ({
      scrollTo: (y) => scrollView.current?.scrollTo({ x: 0, y, animated: true }),
      scrollToEnd: () =>
        stickToBottom
          ? scrollView.current?.scrollTo({ x: 0, y: 0, animated: true })
          : scrollView.current?.scrollToEnd(),
    }));
    useImperativeHandle(setRef, () => scrollView.current!, []);
    useUprightWheel(scrollView, stickToBottom);

    const handleScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { layoutMeasurement, contentOffset, contentSize } = nativeEvent;
      if (Math.ceil(layoutMeasurement.height + contentOffset.y) >= contentSize.height) {
        onEndReached?.();
      }
    };

    const scrollsAboveKeyboard = Platform.OS === 'ios' && !footer;
    return (
      <View style={[styles.screen, !hasNavigationHeader && styles.overHeader]}>
        <ScrollView
          ref={scrollView}
          style={[styles.area, stickToBottom && styles.mirrored]}
          contentContainerStyle={[styles.content, !footer && { paddingBottom: bottom }]}
          keyboardShouldPersistTaps="handled"
          automaticallyAdjustKeyboardInsets={scrollsAboveKeyboard}
          onScroll={onEndReached && handleScroll}
          scrollEventThrottle={16}
        >
          <View style={[styles.fill, stickToBottom && styles.mirrored]}>
            {!hasNavigationHeader && <View style={styles.header}>{header}</View>}
            {children}
          </View>
        </ScrollView>
        {footer && <View ref={footerBox}>{footer}</View>}
        {!scrollsAboveKeyboard && <KeyboardSpacer />}
        {validationLayout && (
          <View style={styles.overlay}>
            <View style={styles.aboveKeyboard}>{validationLayout}</View>
            <KeyboardSpacer />
          </View>
        )}
      </View>
    );
  },
);

/** The browser also inverts the wheel of the mirrored area, which this reverts. */
function useUprightWheel(scrollView: { current: ScrollArea | null }, mirrored: boolean): void {
  useEffect(() => {
    if (!mirrored || Platform.OS !== 'web') {
      return;
    }
    const area = scrollView.current?.getScrollableNode() as unknown as HTMLElement;
    const turn = (event: WheelEvent) => {
      event.preventDefault();
      area.scrollTop -= event.deltaY;
    };
    area.addEventListener('wheel', turn, { passive: false });
    return () => area.removeEventListener('wheel', turn);
  }, [scrollView, mirrored]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.White },
  overHeader: {
    marginTop: -HEADER_HEIGHT,
    paddingTop: isIPhoneX ? 0 : STATUSBAR_HEIGHT,
  },
  area: { flex: 1 },
  content: { flexGrow: 1 },
  fill: { flex: 1 },
  header: {
    height: APPBAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  aboveKeyboard: { flex: 1, pointerEvents: 'box-none' },
  mirrored: { transform: [{ scaleY: -1 }] },
});
