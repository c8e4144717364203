/*
 * Shows the menu as iOS's own action sheet, and keeps in `isOpen` whether one is up, so that
 * `close` does nothing without one.
 */
import { ActionSheetIOS } from 'react-native';
import type { ActionSheet } from './actionSheet';

let isOpen = false;

export const actionSheet: ActionSheet = {
  show({ title, options, tintColor }, onChosen) {
    isOpen = true;
    ActionSheetIOS.showActionSheetWithOptions(
      {
        title,
        tintColor,
        options: options.map((option) => option.text),
        cancelButtonIndex: options.findIndex((option) => option.cancel),
        destructiveButtonIndex: options.findIndex((option) => option.destructive),
      },
      (index) => {
        // Cleared before `onChosen` runs: if that shows another menu, `isOpen` stays true for it.
        isOpen = false;
        onChosen(index);
      },
    );
  },
  close() {
    if (isOpen) {
      isOpen = false;
      ActionSheetIOS.dismissActionSheet();
    }
  },
};
