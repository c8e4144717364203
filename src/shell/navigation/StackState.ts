import { makeLocalId } from '../../app/localId';
import { isRecord } from '../../app/state/model';
import type { RouteName } from '../../start/routes';
import { type GivenParams, type RouteParams, restoreParams, savedParams } from './RouteParams';
import { routeRecord } from './routeTable';

/** One screen of the stack. It is never changed, only replaced. */
export class StackRoute {
  /** Unique in the stack. */
  readonly key: string;
  readonly routeName: RouteName;
  /** As they were given, or what has outlived a restart of them. */
  readonly params: GivenParams | RouteParams | null | undefined;
  /** It can't be shown, and is not to come back with the saved stack. */
  readonly hasFailed: boolean;

  constructor(key: string, routeName: RouteName, params?: StackRoute['params'], hasFailed = false) {
    this.key = key;
    this.routeName = routeName;
    this.params = params;
    this.hasFailed = hasFailed;
  }

  get cameFromOutside(): boolean {
    return !!this.params && 'cameFromOutside' in this.params && !!this.params.cameFromOutside;
  }

  /** The route as the saved stack keeps it. */
  toJSON(): Record<string, unknown> {
    const { key, routeName, params, hasFailed } = this;
    return { key, routeName, params: params && savedParams(params), hasFailed: hasFailed || undefined };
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
  const readable = Array.isArray(routes) ? routes.filter(isRecord) : [];
  const restored = readable.filter(canComeBack).map(restoreRoute);
  return readable[Number(index)] && restored.length > 0
    ? new StackState(restored, Math.min(Number(index), restored.length - 1))
    : new StackState();
}

/** Not every parameter outlives a restart, and no screen has to do without one that its route needs. */
function canComeBack({ hasFailed, routeName, params }: Record<string, unknown>): boolean {
  const route = routeRecord(routeName as RouteName);
  const saved = isRecord(params) ? params : {};
  return !hasFailed && !!route && (route.needs ?? []).every((name) => saved[name] != null);
}

function restoreRoute({ key, routeName, params }: Record<string, unknown>): StackRoute {
  return new StackRoute(String(key), routeName as RouteName, isRecord(params) ? restoreParams(params) : null);
}
