import type { Picture } from '../../ui/images/Picture';
import { openDialogs } from './openDialogs';

export interface ActionSheetOption {
  text: string;
  /** Not shown on iOS. */
  icon?: Picture;
  /**
   * Closes the menu without an action. Android's list leaves it out, as a touch beside the list does the same, unless
   * there is only one other option.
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
  /** `onChosen` gets the option's position in the request. */
  show(request: ActionSheetRequest, onChosen: (index: number) => void): void;
}

export const actionSheet: ActionSheet = {
  show({ title, options }, onChosen) {
    const actions = options.filter((option) => !option.cancel);
    // A single option, such as "Close" for a conversation, could be taken for the button that closes the list.
    const shown = actions.length > 1 ? actions : options;
    openDialogs.open({
      // As a separate title it would look like an option.
      text: title,
      layout: 'list',
      entries: shown.map(({ text, icon }) => ({ text, icon })),
      onChosen: (index) => onChosen(options.indexOf(shown[index]!)),
      onDismiss: () => {},
    });
  },
};
