import type { ComponentType } from 'react';
import type { RouteName } from '../../start/routes';
import type { headerStyles } from './headerStyles';
import type { ScreenProps } from './ScreenNavigation';

export interface Route {
  /**
   * What stands above the screen: nothing; a spacer below the status bar; the room of a header, in which the screen
   * draws its own; or the look of the `ScreenHeader` that the screen draws.
   */
  header: 'none' | 'spacer' | 'invisible' | keyof typeof headerStyles;
  /** Loads the screen. Its code is run when it is first shown, so it is required here and not imported above. */
  screen: () => ComponentType<ScreenProps>;
}

export type Routes = Record<RouteName, Route>;
