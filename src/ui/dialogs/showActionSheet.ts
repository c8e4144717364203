import { actionSheet } from '../../platform/actionSheet';
import { Palette } from '../tokens/Palette';

interface ActionSheetOption {
  text: string;
  callback?: () => void;
  /** Closes the sheet and does nothing. */
  cancel?: boolean;
  destructive?: boolean;
}

/** Lets the user choose one of a few actions, in the platform's own way. */
export function showActionSheet(options: ActionSheetOption[], title?: string): void {
  actionSheet.show({ title, options, tintColor: Palette.Accent }, (index) => options[index]?.callback?.());
}
