import type { Picture } from '../../ui/images/Picture';
import { type OpenDialog, openDialogs } from './openDialogs';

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
  /** Takes the menu away that may be open. Nothing counts as chosen. */
  close(): void;
}

let menu: OpenDialog | undefined;

export const actionSheet: ActionSheet = {
  show({ title, options }, onChosen) {
    const actions = options.filter((option) => !option.cancel);
    // A single option, such as "Close" for a conversation, could be taken for the button that closes the list.
    const shown = actions.length > 1 ? actions : options;
    menu = {
      // As a separate title it would look like an option.
      text: title,
      layout: 'list',
      entries: shown.map(({ text, icon }) => ({ text, icon })),
      onChosen: (index) => onChosen(options.indexOf(shown[index]!)),
      onDismiss: () => {},
    };
    openDialogs.open(menu);
  },
  close() {
    if (menu) {
      openDialogs.close(menu);
    }
  },
};
