/*
 * Copies the ownership flags of customer-service conversations, singly or as a list, so that the
 * copies stay as they were when the live conversations change.
 */
import type { Id } from 'core-client';
import { Model, saved } from '../../app/state/model';
import type { CsgConversation } from './CsgConversation';

/** Whose a customer-service conversation was at one moment. */
export class ConversationSnapshot extends Model {
  @saved accessor id: Id = '';
  @saved accessor isMy = false;
  @saved accessor isUnassigned = false;

  static fromConversation({ id, isMy, isUnassigned }: CsgConversation): ConversationSnapshot {
    return Object.assign(new ConversationSnapshot(), { id, isMy, isUnassigned });
  }
}

export function mapCsgConversationsToSnapshots(
  conversations: readonly CsgConversation[],
): ConversationSnapshot[] {
  // `fromConversation` uses no `this`, so it can be handed over bare.
  return conversations.map(ConversationSnapshot.fromConversation);
}
