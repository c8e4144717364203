import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { RouteName } from '../../start/routes';
import type { ParamsOf } from './Route';
import type { GivenParams } from './RouteParams';

/** Opens a screen on top of the others. */
export interface NavigateAction {
  type: 'NAVIGATE';
  routeName: RouteName;
  params?: GivenParams;
}

/** Closes the route with the key and all above it. */
export interface BackAction {
  type: 'BACK';
  key: string | null;
}

/** Closes the route with the key, on which the user has waited until it was done. */
export interface DoneAction {
  type: 'DONE';
  key: string;
}

/** Replaces the whole stack; the route at `index` is the active one. */
export interface ResetAction {
  type: 'RESET';
  index: number;
  actions: NavigateAction[];
}

/** Adds to the parameters of the route with the key. */
export interface SetParamsAction {
  type: 'SET_PARAMS';
  key: string;
  params: GivenParams;
}

/**
 * Opens what comes from outside the screens: a call, or the place to which a notification, a banner or a link leads.
 * `nextStackState` tells what becomes of the screens that are there.
 */
export interface FromOutsideAction {
  type: 'FROM_OUTSIDE';
  /** The place, with the lists from which it is reached before it. */
  actions: NavigateAction[];
}

export type NavigationAction =
  NavigateAction | BackAction | DoneAction | ResetAction | SetParamsAction | FromOutsideAction;

export function navigateAction<Name extends RouteName>(
  routeName: Name,
  ...[params]: ParamsOf<Name>
): NavigateAction {
  return { type: 'NAVIGATE', routeName, params };
}

/** The last one is the place to go to, and the others are the lists from which it is reached. */
export function fromOutsideAction(...actions: NavigateAction[]): FromOutsideAction {
  return { type: 'FROM_OUTSIDE', actions };
}

/** Opens a conversation on its own kind of screen. */
export function conversationAction(conversation: AnyConversation, params?: GivenParams): NavigateAction {
  if (conversation.isCSG) {
    return navigateAction('CSGConversation', { ...params, csgConversation: conversation });
  }
  return conversation.isSubConversation
    ? navigateAction('SubConversation', { ...params, subConversation: conversation })
    : navigateAction('Conversation', { ...params, conversation });
}

export function backAction(key: string | null): BackAction {
  return { type: 'BACK', key };
}

export function doneAction(key: string): DoneAction {
  return { type: 'DONE', key };
}

/** The new stack, bottom route first; its last route is the active one. */
export function resetAction(...actions: NavigateAction[]): ResetAction {
  return { type: 'RESET', index: actions.length - 1, actions };
}

export function setParamsAction(key: string, params: GivenParams): SetParamsAction {
  return { type: 'SET_PARAMS', key, params };
}
