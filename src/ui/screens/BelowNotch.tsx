import { type ReactNode, useMemo } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

interface BelowNotchProps {
  children: ReactNode;
  /** Another view is above this one, and has the padding for the notch and the status bar itself. */
  isBelow: boolean;
}

/** Adds padding for the notch, unless another view is above. */
export function BelowNotch({ children, isBelow }: BelowNotchProps) {
  const insets = useSafeAreaInsets();
  const below = useMemo(() => ({ ...insets, top: 0 }), [insets]);
  return <SafeAreaInsetsContext value={isBelow ? below : insets}>{children}</SafeAreaInsetsContext>;
}
