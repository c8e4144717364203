import type { ComponentProps } from 'react';
import { ActivityIndicator } from 'react-native';
import { Palette } from '../tokens/Palette';
import type { Picture } from './Picture';

/** Stand in for what a busy control shows. Their colours are fixed: white on fills, the accent colour elsewhere. */
export const icon_progress = turningIn(Palette.White);
export const icon_progress_color = turningIn(Palette.Accent);
export const icon_progress_grey = turningIn(Palette.DarkGrey);

function turningIn(color: string): Picture {
  return ({ width, style }: ComponentProps<Picture>) => (
    <ActivityIndicator size={width} color={color} style={style} />
  );
}
