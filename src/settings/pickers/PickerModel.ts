import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { type GivenParams, RouteParams } from '../../shell/navigation/RouteParams';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

type ChoiceName = 'selectSimpleOptions' | 'country' | 'language' | 'timezone' | 'smsSettings';

/**
 * Changes the model that the screen below has handed over and watches. After a restart the route holds a copy, which
 * nobody watches, so that the picker closes at once.
 */
export class PickerModel<Name extends ChoiceName> extends NavigatingScreenModel {
  readonly choice: NonNullable<GivenParams[Name]> | undefined;

  constructor(navigation: ScreenNavigation, name: Name) {
    super(navigation);
    const { params } = navigation;
    this.choice = params instanceof RouteParams ? undefined : (params[name] ?? undefined);
  }

  protected override onShown(): void {
    if (!this.choice) {
      this.goBack();
    }
  }
}
