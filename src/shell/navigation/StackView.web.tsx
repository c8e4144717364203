import { type ComponentRef, type Ref, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useKeptPlace } from '../../ui/focus/useKeptPlace';
import { Palette } from '../../ui/tokens/Palette';
import { Freeze } from './Freeze';
import type { StackRoute } from './StackState';
import type { StackViewProps } from './StackView';

/** The browser's form of the stack: only the top screen is seen, and the others keep their place and their texts. */
export function StackView({ routes, renderScreen, onShown }: StackViewProps) {
  const top = routes.at(-1)!;
  const topCard = useRef<ComponentRef<typeof View>>(null);
  const former = useRef(routes);

  // Before the screen is seen standing where it is about to come in.
  useLayoutEffect(() => {
    const isOpened = !former.current.some(({ key }) => key === top.key);
    former.current = routes;
    const entry = isOpened ? moveIn(topCard.current as unknown as HTMLElement, top) : undefined;
    if (entry) {
      entry.onfinish = () => onShown(top.key);
    } else {
      onShown(top.key);
    }
  }, [routes, top, onShown]);

  return (
    <View style={styles.fill}>
      {routes.map((route) => (
        <Card
          key={route.key}
          ref={route === top ? topCard : undefined}
          route={route}
          isCovered={route !== top}
          renderScreen={renderScreen}
        />
      ))}
    </View>
  );
}

interface CardProps extends Pick<StackViewProps, 'renderScreen'> {
  route: StackRoute;
  isCovered: boolean;
  ref: Ref<ComponentRef<typeof View>> | undefined;
}

function Card({ route, isCovered, renderScreen, ref }: CardProps) {
  useKeptPlace(isCovered, true);
  return (
    <View ref={ref} style={styles.card}>
      <Freeze isFrozen={isCovered}>{renderScreen(route)}</Freeze>
    </View>
  );
}

/** A short way, so that the eye sees where the screen comes from. It can be read from the first frame on. */
function moveIn(card: HTMLElement, { params }: StackRoute): Animation | undefined {
  if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) {
    return undefined;
  }
  const transition = params && 'transition' in params ? params.transition : undefined;
  const start = { modal: '0 32px', 'slide-to-left': '32px 0', 'slide-to-right': '-32px 0' }[
    transition ?? 'slide-to-left'
  ];
  return card.animate(
    [
      { translate: start, opacity: 0.5 },
      { translate: '0 0', opacity: 1 },
    ],
    {
      duration: 180,
      easing: 'ease-out',
    },
  );
}

const styles = StyleSheet.create({
  // What is merely hidden can still be scrolled: the whole app would move when the browser shows a button's touch area.
  fill: { flex: 1, overflow: 'clip' as 'hidden' },
  card: { ...StyleSheet.absoluteFill, backgroundColor: Palette.White },
});
