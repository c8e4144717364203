import { actionSheet, type ActionSheetOption as SystemOption } from '../../platform/dialogs/actionSheet';
import { Palette } from '../tokens/Palette';
import { showWork } from '../work/work';

interface ActionSheetOption extends SystemOption {
  /** What goes on after that, such as a request, is its promise. */
  callback?: () => unknown;
}

/** Shows a menu in the platform's own way. */
export function showActionSheet(options: ActionSheetOption[], title?: string): void {
  actionSheet.show({ title, options, tintColor: Palette.Accent }, (index) =>
    showWork(options[index]?.callback?.()),
  );
}
