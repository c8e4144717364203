import type { Picture } from '../../ui/images/Picture';
import { openDialogs } from './openDialogs';

export interface ActionSheetOption {
  text: string;
  /** Not shown on iOS, whose sheets have no pictures. */
  icon?: Picture;
  /**
   * Closes the sheet and does nothing. Android's list has none, unless there is but one action beside it: the user
   * touches the screen beside the list.
   */
  cancel?: boolean;
  destructive?: boolean;
}

export interface ActionSheetRequest {
  title?: string | undefined;
  options: ActionSheetOption[];
  /** The colour of the options on iOS. */
  tintColor?: string;
}

export interface ActionSheet {
  /** Calls back with the position that the chosen option has in the request. */
  show(request: ActionSheetRequest, onChosen: (index: number) => void): void;
}

export const actionSheet: ActionSheet = {
  show({ title, options }, onChosen) {
    const actions = options.filter((option) => !option.cancel);
    // "Close" alone would be taken for what closes the list.
    const shown = actions.length > 1 ? actions : options;
    openDialogs.open({
      // A title of its own would look like one of the options.
      text: title,
      layout: 'list',
      entries: shown.map(({ text, icon }) => ({ text, icon })),
      onChosen: (index) => onChosen(options.indexOf(shown[index]!)),
      onDismiss: () => {},
    });
  },
};
