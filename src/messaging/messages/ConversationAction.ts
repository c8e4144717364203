import type { Action, Address } from 'core-client';
import { Model, saved } from '../../app/state/model';

export const CONVERSATION_ACTIONS = {
  CONVERSATION_ASSIGN: 'CONVERSATION_ASSIGN',
  CONVERSATION_SUGGEST: 'CONVERSATION_SUGGEST',
  CONVERSATION_CLOSE: 'CONVERSATION_CLOSE',
  CONVERSATION_CREATED: 'CONVERSATION_CREATED',
  CONVERSATION_PARTICIPANT_INFO: 'CONVERSATION_PARTICIPANT_INFO',
} as const;
export type ConversationActionType = (typeof CONVERSATION_ACTIONS)[keyof typeof CONVERSATION_ACTIONS];

/** A line of a customer-service conversation that tells what has happened to it. */
export class ConversationAction extends Model {
  @saved accessor type: ConversationActionType | undefined;
  /** Whom it was assigned or suggested to, or who has closed it. */
  @saved accessor jid: string | undefined;
  /** Which contact detail the customer has left. */
  @saved accessor body: { content: 'email' | 'sms' } | undefined;

  /** Nothing for actions that show no line. */
  static deserialize(record: {
    action?: Action | { name?: string };
    from?: Pick<Address, 'bare'>;
  }): ConversationAction | undefined {
    const action = record.action as Action | undefined;
    const line = new ConversationAction();
    switch (action?.name) {
      case 'assign':
        line.type = CONVERSATION_ACTIONS.CONVERSATION_ASSIGN;
        line.jid = action.assigned;
        return line;
      case 'resuggest':
        line.type = CONVERSATION_ACTIONS.CONVERSATION_SUGGEST;
        line.jid = action.suggested;
        return line;
      case 'close':
        line.type = CONVERSATION_ACTIONS.CONVERSATION_CLOSE;
        line.jid = record.from?.bare;
        return line;
      case 'enter-participant-info':
        line.type = CONVERSATION_ACTIONS.CONVERSATION_PARTICIPANT_INFO;
        line.body = action.info;
        return line;
      default:
        return undefined;
    }
  }
}
