import type { Conversation } from './Conversation';
import type { CsgConversation } from './CsgConversation';

/** Whoever has asked for `isCSG`, `isGroup` or `isSubConversation` needs no cast to one of the two. */
export type AnyConversation = Conversation | CsgConversation;
