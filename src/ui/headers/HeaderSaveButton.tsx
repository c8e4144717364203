/*
 * Chooses the form of a save button by platform, and hands both forms the same disabled, loading
 * and onPress.
 */
import { Platform, StyleSheet } from 'react-native';
import { IconButton } from '../buttons/IconButton';
import { icon_check } from '../images/icons';
import { Palette } from '../tokens/Palette';
import { HeaderTextButton } from './HeaderTextButton';

interface HeaderSaveButtonProps {
  title: string;
  disabled?: boolean;
  loading: boolean;
  onPress: () => void;
}

/** Saves a form: a check mark on Android, a text elsewhere. */
export function HeaderSaveButton({ title, ...button }: HeaderSaveButtonProps) {
  // The check mark has no visible words, so on Android the title becomes its accessibility label;
  // elsewhere the title is itself the text on the button.
  return Platform.OS === 'android' ? (
    <IconButton
      {...button}
      src={icon_check}
      loadingInColor
      accessibilityLabel={title}
      imageStyle={styles.icon}
    />
  ) : (
    <HeaderTextButton {...button} title={title} />
  );
}

const styles = StyleSheet.create({ icon: { tintColor: Palette.Accent } });
