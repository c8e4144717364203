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
  /** The parameters without which it can't be opened. All others are up to whoever opens it. */
  needs?: readonly ParamName[];
  /** Loads the screen. Its code is run when it is first shown, so it is required here and not imported above. */
  screen: () => ComponentType<ScreenProps<ParamName>>;
}

/** The screens lead to each other by the table's names, so their types can be looked at only once it stands. */
export type UncheckedRoute = Omit<Route, 'screen'> & { screen: () => void };

type NeededBy<Name extends RouteName> = (typeof routes)[Name] extends { needs: readonly (infer Needed)[] }
  ? Needed & ParamName
  : never;

/** A table of the routes, in which each screen gets by with what its route needs. */
export type Routes = {
  [Name in RouteName]: Route & { screen: () => ComponentType<ScreenProps<NeededBy<Name>>> };
};

/** What follows the name of the route that is opened. */
export type ParamsOf<Name extends RouteName> = [NeededBy<Name>] extends [never]
  ? [params?: GivenParams]
  : [params: ParamsWith<NeededBy<Name>>];
