import { observable } from 'mobx';

/** A dialog or sheet on the screen: the browser's back button closes it before anything under it. */
export interface ShownDialog {
  close(): void;
}

/** The top one last. */
export const shownDialogs = observable.set<ShownDialog>([], { deep: false });
