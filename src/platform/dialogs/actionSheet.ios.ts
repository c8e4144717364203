import { ActionSheetIOS } from 'react-native';
import type { ActionSheet } from './actionSheet';

export const actionSheet: ActionSheet = {
  show({ title, options, tintColor }, onChosen) {
    ActionSheetIOS.showActionSheetWithOptions(
      {
        title,
        tintColor,
        options: options.map((option) => option.text),
        cancelButtonIndex: options.findIndex((option) => option.cancel),
        destructiveButtonIndex: options.findIndex((option) => option.destructive),
      },
      onChosen,
    );
  },
};
