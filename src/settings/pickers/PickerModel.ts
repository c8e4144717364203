import { ScreenModel } from '../../app/ScreenModel';
import { type GivenParams, RouteParams } from '../../shell/navigation/RouteParams';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

type ChoiceName = 'selectSimpleOptions' | 'country' | 'language' | 'timezone' | 'smsSettings';

/**
 * Changes the model that the screen below has handed over and watches. After a restart the route holds a copy, which
 * nobody watches, so that the picker closes at once.
 */
export class PickerModel<Name extends ChoiceName> extends ScreenModel {
  readonly choice: NonNullable<GivenParams[Name]> | undefined;
  protected readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation, name: Name) {
    super();
    const { params } = navigation;
    this.navigation = navigation;
    this.choice = params instanceof RouteParams ? undefined : (params[name] ?? undefined);
  }

  protected override onShown(): void {
    if (!this.choice) {
      this.goBack();
    }
  }

  goBack = (): void => this.navigation.goBack();
}
