import type {
  BackAction,
  NavigateAction,
  NavigationAction,
  ResetAction,
  SetParamsAction,
} from './navigationActions';
import { areEqualParams } from './paramsComparison';
import { withParams } from './RouteParams';
import { routeRecord } from './routeTable';
import { makeRoute, StackRoute, StackState } from './StackState';

/**
 * The stack that an action makes of a stack: the rules by which the app's screens follow each other. When the
 * action changes nothing, it is the very stack that was given.
 */
export function nextStackState(state: StackState, action: NavigationAction): StackState {
  switch (action.type) {
    case 'NAVIGATE':
      return open(state, action);
    case 'BACK':
      return close(state, action);
    case 'RESET':
      return replaceAll(action);
    case 'SET_PARAMS':
      return setParams(state, action);
  }
}

function open(state: StackState, { routeName, params }: NavigateAction): StackState {
  const top = state.routes.at(-1)!;
  // Duplicate: a second press on the same button.
  if (top.routeName === routeName && areEqualParams(top.params, params)) {
    return state;
  }
  return new StackState([...state.routes, makeRoute(routeName, params)]);
}

/** Not one over which something else has come meanwhile: the user goes on there. */
export function isPassedBy(route: StackRoute, routes: readonly StackRoute[]): boolean {
  const next = routes[routes.indexOf(route) + 1];
  return !!routeRecord(route.routeName)?.isPassedBy && !!next && !next.isOverForm;
}

/** A screen that is closed takes along its other copies in the stack, and those that the way back passes by. */
function close(state: StackState, { key }: BackAction): StackState {
  const { routes } = state;
  const place = routes.findIndex((route) => route.key === key);
  if (place < 0) {
    return state;
  }
  const top = routes.at(-1)!;
  const isLeft = (route: StackRoute) =>
    isPassedBy(route, routes) ||
    (route.routeName === top.routeName && areEqualParams(route.params, top.params));

  const staying = routes.filter((route) => !isLeft(route));
  if (staying.length === 0) {
    return place > 0 ? new StackState(routes.slice(0, place)) : state;
  }
  const below = routes.slice(0, place).filter((route) => !isLeft(route));
  return new StackState(below.length > 0 ? below : staying);
}

function replaceAll({ index, actions }: ResetAction): StackState {
  return new StackState(
    actions.map(({ routeName, params }) => makeRoute(routeName, params)),
    index,
  );
}

function setParams(state: StackState, { key, params }: SetParamsAction): StackState {
  if (!state.routes.some((route) => route.key === key)) {
    return state;
  }
  const routes = state.routes.map((route) =>
    route.key === key ? new StackRoute(key, route.routeName, withParams(route.params, params)) : route,
  );
  return new StackState(routes, state.index);
}
