import { makeLocalId } from '../../app/localId';
import { isRecord } from '../../app/state/model';
import { type GivenParams, type RouteParams, restoreParams, savedParams } from './RouteParams';
import type { RouteName } from './routes';

/** One screen of the stack. It is never changed, only replaced. */
export class StackRoute {
  /** Unique in the stack. */
  readonly key: string;
  readonly routeName: RouteName;
  /** As they were given, or what has outlived a restart of them. */
  readonly params: GivenParams | RouteParams | null | undefined;

  constructor(key: string, routeName: RouteName, params?: StackRoute['params']) {
    this.key = key;
    this.routeName = routeName;
    this.params = params;
  }

  /** The route as the saved stack keeps it. */
  toJSON(): Record<string, unknown> {
    return { key: this.key, routeName: this.routeName, params: this.params && savedParams(this.params) };
  }
}

/** The app's screens, the bottom one first. There is always one, and `index` names one of them. */
export class StackState {
  readonly index: number;
  readonly routes: readonly StackRoute[];

  constructor(
    routes: readonly StackRoute[] = [new StackRoute('Initial', 'Initial')],
    index = routes.length - 1,
  ) {
    this.index = index;
    this.routes = routes;
  }
}

export function makeRoute(routeName: RouteName, params?: GivenParams): StackRoute {
  return new StackRoute(makeLocalId('route-'), routeName, params);
}

/** The stack that a saved one describes; the first screen alone when it describes none. */
export function restoreStack(saved: unknown): StackState {
  const { index, routes } = isRecord(saved) ? saved : {};
  const restored = Array.isArray(routes) ? routes.filter(isRecord).map(restoreRoute) : [];
  return restored[Number(index)] ? new StackState(restored, Number(index)) : new StackState();
}

function restoreRoute({ key, routeName, params }: Record<string, unknown>): StackRoute {
  return new StackRoute(String(key), routeName as RouteName, isRecord(params) ? restoreParams(params) : null);
}
