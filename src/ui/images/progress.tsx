import type { ComponentProps } from 'react';
import { ActivityIndicator } from 'react-native';
import { Palette } from '../tokens/Palette';
import type { Picture } from './Picture';

/** Spinners that replace a busy control's content: white on filled controls, the accent colour elsewhere. */
export const icon_progress = turningIn(Palette.White);
export const icon_progress_color = turningIn(Palette.Accent);
export const icon_progress_grey = turningIn(Palette.DarkGrey);

function turningIn(color: string): Picture {
  return ({ width, style }: ComponentProps<Picture>) => (
    <ActivityIndicator size={width} color={color} style={style} />
  );
}
