import { type ImageStyle, type StyleProp, StyleSheet } from 'react-native';
import { icon_progress_color } from './icons';
import { type Picture, PictureView } from './Picture';

interface ProgressViewProps {
  /** In another colour. */
  src?: Picture;
  style?: StyleProp<ImageStyle>;
}

/** A spinner in place of content that is being loaded. */
export function ProgressView({ src = icon_progress_color, style }: ProgressViewProps) {
  return <PictureView src={src} style={[styles.progress, style]} />;
}

const styles = StyleSheet.create({ progress: { width: 26, height: 26, alignSelf: 'center' } });
