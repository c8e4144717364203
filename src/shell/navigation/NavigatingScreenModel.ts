import { ScreenModel } from '../../app/ScreenModel';
import type { ScreenNavigation } from './ScreenNavigation';

/** The model of a screen that leads to others, or is told by its route what to show. */
export abstract class NavigatingScreenModel extends ScreenModel {
  readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  goBack = (): void => this.navigation.goBack();
}
