import { type ReactNode, useMemo } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

interface BelowNotchProps {
  children: ReactNode;
  /** Something stands above, and keeps clear of the notch and the status bar itself. */
  isBelow: boolean;
}

/** Saves its content the room for the notch while it doesn't reach up there. */
export function BelowNotch({ children, isBelow }: BelowNotchProps) {
  const insets = useSafeAreaInsets();
  const below = useMemo(() => ({ ...insets, top: 0 }), [insets]);
  return <SafeAreaInsetsContext value={isBelow ? below : insets}>{children}</SafeAreaInsetsContext>;
}
