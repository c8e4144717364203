import type { ComponentType } from 'react';
import type { RouteName, routes } from '../../start/routes';
import type { headerStyles } from './headerStyles';
import type { GivenParams, ParamName, ParamsWith } from './RouteParams';
import type { ScreenProps } from './ScreenNavigation';

export interface Route {
  /**
   * What stands above the screen: nothing; a spacer below the status bar; the room of a header, in which the screen
   * draws its own; or the look of the `ScreenHeader` that the screen draws.
   */
  header: 'none' | 'spacer' | 'invisible' | keyof typeof headerStyles;
  /**
   * What the user is doing there: coming in, talking, or looking after customers, whose conversations are then brought
   * up to date first.
   */
  part: 'signIn' | 'calls' | 'customers' | 'other';
  /** The user enters what is lost with the screen. The screen's model names it as `entered`. */
  isForm?: true;
  /** Signed-out users may see it. A later step needs what was entered on an earlier one, so it ends with a restart. */
  signedOut?: 'firstStep' | 'laterStep';
  /** The tab of the main bar that is selected there. Without one, the bar is hidden. */
  tab?: number;
  /** The phone's back button leaves the app there. */
  isBottom?: true;
  /** From outside it comes over whatever the user is doing, and leads back there. */
  isInterruption?: true;
  /** Its model handles the phone's own way back (`onBackButton`), an iPhone's swipe included. */
  asksOnLeaving?: true;
  /** It has no use any more once another screen was opened from it: every way back leads past it. */
  isPassedBy?: true;
  /**
   * The parameters without which it can't be opened. After a restart it comes back only if they do. All others may be
   * missing.
   */
  needs?: readonly ParamName[];
  /** Loads the screen. Its code is run when it is first shown, so it is required here and not imported above. */
  screen: () => ComponentType<ScreenProps<ParamName>>;
}

/** The screens lead to each other by the table's names, so their types can be looked at only once it stands. */
export type UncheckedRoute = Omit<Route, 'screen'> & { screen: () => void };

type NeededBy<Name extends RouteName> = (typeof routes)[Name] extends { needs: readonly (infer Needed)[] }
  ? Needed & ParamName
  : never;

/** All that any route needs. */
export type NeededParams = ParamsWith<{ [Name in RouteName]: NeededBy<Name> }[RouteName]>;

/** A table of the routes, in which each screen gets by with what its route needs. */
export type Routes = {
  [Name in RouteName]: Route & { screen: () => ComponentType<ScreenProps<NeededBy<Name>>> };
};

/** What follows the name of the route that is opened. */
export type ParamsOf<Name extends RouteName> = [NeededBy<Name>] extends [never]
  ? [params?: GivenParams]
  : [params: ParamsWith<NeededBy<Name>>];
