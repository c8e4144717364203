import type {
  BackAction,
  DoneAction,
  FromOutsideAction,
  NavigateAction,
  NavigationAction,
  SetParamsAction,
} from './navigationActions';
import { areEqualParams } from './paramsComparison';
import { type GivenParams, withParams } from './RouteParams';
import { routeRecord } from './routeTable';
import { makeRoute, StackRoute, StackState } from './StackState';
import { isUnfinished } from './unfinishedForms';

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
    case 'DONE':
      return closeDone(state, action);
    case 'RESET':
      return replaceAll(action.actions, action.index);
    case 'SET_PARAMS':
      return setParams(state, action);
    case 'FROM_OUTSIDE':
      return openFromOutside(state, action);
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
  return !!routeRecord(route.routeName)?.isPassedBy && !!next && !next.cameFromOutside;
}

/**
 * Which screens are there after a call has come in, or a notification, a banner or a link was tapped?
 *
 * - A call comes over all that there are, and leads back to them.
 * - Anything else takes the place of all screens, and stands over the lists from which it is reached.
 * - Only a form in which something is written stays, with what lies below it. What comes then opens over the form, and
 *   leads back to it alone. What lay over it goes, such as the chat of the notification before.
 */
function openFromOutside(state: StackState, { actions }: FromOutsideAction): StackState {
  const { routes } = state;
  const place = actions.at(-1)!;
  if (routeRecord(place.routeName)?.isInterruption) {
    return open(state, overForm(place));
  }
  const form = routes.findLastIndex((route) => isUnfinished(route) && !isPassedBy(route, routes));
  if (form < 0) {
    return replaceAll(actions);
  }
  const isList = ({ routeName }: NavigateAction) => routeRecord(routeName)?.tab !== undefined;
  const opened = actions.filter((action) => action === place || !isList(action));
  const staying = routes
    .slice(0, form + 1)
    .filter((route) => !opened.some((action) => isSameChat(action, route)));
  return opened.map(overForm).reduce(open, new StackState(staying));
}

const overForm = ({ params, ...action }: NavigateAction): NavigateAction => ({
  ...action,
  params: { ...params, cameFromOutside: true },
});

/** Nobody comes by the same chat twice on the way back. */
function isSameChat(action: NavigateAction, route: StackRoute): boolean {
  const id = chatIn(action.params)?.id;
  return !!id && action.routeName === route.routeName && chatIn(route.params)?.id === id;
}

const chatIn = (params: GivenParams | StackRoute['params']) =>
  params?.csgConversation ?? params?.subConversation ?? params?.conversation;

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

/** What has come over it meanwhile stays, and so does the screen itself when the user has gone on from it. */
function closeDone(state: StackState, { key }: DoneAction): StackState {
  const { routes } = state;
  const place = routes.findIndex((route) => route.key === key);
  if (place === routes.length - 1) {
    return close(state, { type: 'BACK', key });
  }
  return place > 0 && routes[place + 1]!.cameFromOutside
    ? new StackState(routes.filter((route) => route.key !== key))
    : state;
}

function replaceAll(actions: NavigateAction[], index?: number): StackState {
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
