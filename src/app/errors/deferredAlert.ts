import { dialogs } from '../../platform/dialogs/dialogs';
import { interactions } from '../../platform/lifecycle/interactions';

type AlertArguments = Parameters<typeof dialogs.alert>;

/** Shows a system alert once running screen animations have ended: one shown during them is lost with its screen. */
export function deferredAlert(...alert: AlertArguments): void {
  interactions.runAfter(() => setTimeout(() => dialogs.alert(...alert), 0));
}
