import { actionSheet, type ActionSheetOption as SystemOption } from '../../platform/dialogs/actionSheet';
import { Palette } from '../tokens/Palette';

interface ActionSheetOption extends SystemOption {
  callback?: () => void;
}

/** Shows a menu in the platform's own way. */
export function showActionSheet(options: ActionSheetOption[], title?: string): void {
  actionSheet.show({ title, options, tintColor: Palette.Accent }, (index) => options[index]?.callback?.());
}
