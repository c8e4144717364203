import { useEffect } from 'react';
import { Freeze } from 'react-freeze';
import { StyleSheet, View } from 'react-native';
import { Palette } from '../../ui/tokens/Palette';
import type { StackViewProps } from './StackView';

/** The browser's form of the stack: only the top screen is seen, and the others keep their place and their texts. */
export function StackView({ routes, renderScreen, onShown }: StackViewProps) {
  const top = routes.at(-1)!;
  useEffect(() => onShown(top.key), [top.key, onShown]);

  return (
    <View style={styles.fill}>
      {routes.map((route) => (
        <View key={route.key} style={styles.card}>
          <Freeze freeze={route !== top}>{renderScreen(route)}</Freeze>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { ...StyleSheet.absoluteFill, backgroundColor: Palette.White },
});
