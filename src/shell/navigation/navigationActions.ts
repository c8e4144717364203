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

export type NavigationAction = NavigateAction | BackAction | ResetAction | SetParamsAction;

export function navigateAction<Name extends RouteName>(
  routeName: Name,
  ...[params]: ParamsOf<Name>
): NavigateAction {
  return { type: 'NAVIGATE', routeName, params };
}

/** Opens the screen over what the user is doing, to which it leads back alone. */
export function overForm({ params, ...action }: NavigateAction): NavigateAction {
  return { ...action, params: { ...params, isOverForm: true } };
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

/** The new stack, bottom route first; its last route is the active one. */
export function resetAction(...actions: NavigateAction[]): ResetAction {
  return { type: 'RESET', index: actions.length - 1, actions };
}

export function setParamsAction(key: string, params: GivenParams): SetParamsAction {
  return { type: 'SET_PARAMS', key, params };
}
