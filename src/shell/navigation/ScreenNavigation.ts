import { computed } from 'mobx';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { RouteName } from '../../start/routes';
import {
  backAction,
  doneAction,
  type NavigationAction,
  navigateAction,
  setParamsAction,
} from './navigationActions';
import { originalOf, type StoredParam } from './originals';
import type { ParamsOf } from './Route';
import type { GivenParams, ParamName, ParamsWith } from './RouteParams';
import type { StackRoute, StackState } from './StackState';

/**
 * What a screen is given: the route that it shows, and the ways to leave it. It stays the same for as long as the
 * screen is there.
 */
export class ScreenNavigation<Needed extends ParamName = never> extends StoreAwareModel {
  readonly key: string;
  readonly routeName: RouteName;
  private lastParams: ParamsWith<Needed>;

  constructor({ key, routeName, params }: StackRoute) {
    super();
    this.key = key;
    this.routeName = routeName;
    this.lastParams = (params ?? {}) as ParamsWith<Needed>;
  }

  /** The route's parameters as they are now. Whatever draws them is redrawn when they change. */
  @computed
  get params(): ParamsWith<Needed> {
    const route = this.stores.navigationStore.navigationState.routes.find(({ key }) => key === this.key);
    // A closed screen is still drawn while it moves out.
    this.lastParams = route ? ((route.params ?? {}) as ParamsWith<Needed>) : this.lastParams;
    return this.lastParams;
  }

  /**
   * One of the models among the parameters, as its store has it now. The route itself has only a copy of it after a
   * restart, and a former one once the store has loaded it anew.
   */
  original<Name extends StoredParam>(name: Name): ParamsWith<Needed>[Name] {
    return originalOf(this.stores, name, this.params[name]);
  }

  /** Whether the user has this very screen before them, and not one that was opened over it. */
  get isOnTop(): boolean {
    return this.stores.navigationStore.getActiveRoute().key === this.key;
  }

  /** Whether the user has gone back from it. One that is only covered may not be drawn any more, either. */
  get isLeft(): boolean {
    return !this.stores.navigationStore.navigationState.routes.some(({ key }) => key === this.key);
  }

  /** Can be handed on alone, to the rows and dialogs of the screen. */
  navigate = <Name extends RouteName>(routeName: Name, ...params: ParamsOf<Name>): void => {
    this.dispatch(navigateAction(routeName, ...params));
  };

  /** For a screen that the user has had to wait for, and may have left this one meanwhile. */
  navigateIfOnTop<Name extends RouteName>(routeName: Name, ...params: ParamsOf<Name>): void {
    if (this.isOnTop) {
      this.navigate(routeName, ...params);
    }
  }

  goBack(): void {
    this.dispatch(backAction(this.key));
  }

  /** After a wait, in which something may have come over this screen. To go back would close that, too. */
  goBackWhenDone(): void {
    this.dispatch(doneAction(this.key));
  }

  setParams(params: GivenParams): void {
    this.dispatch(setParamsAction(this.key, params));
  }

  dispatch(action: NavigationAction): StackState {
    return this.stores.navigationStore.dispatch(action);
  }
}

/** Of a screen that can't do without the parameters named. */
export interface ScreenProps<Needed extends ParamName = never> {
  navigation: ScreenNavigation<Needed>;
}
