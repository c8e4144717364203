import { useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import { screenReader } from '../../platform/device/screenReader';
import { REACTION_MS } from './reaction';

interface OverlayProps extends ViewProps {
  /** What it shows, and where: each change has to be seen anew. */
  shows: string;
}

/** Stands around what comes over a screen by itself. Taps go through it until the user can have seen it. */
export function Overlay({ shows, pointerEvents, ...view }: OverlayProps) {
  const [seen, setSeen] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setSeen(shows), REACTION_MS);
    return () => clearTimeout(timer);
  }, [shows]);
  return <View {...view} pointerEvents={seen === shows || screenReader.touches ? pointerEvents : 'none'} />;
}
