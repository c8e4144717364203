/** What screens, links and searches tell apart. */
export const ConversationKind = {
  CSG: 'csg',
  GROUP: 'group',
  ONE_2_ONE: 'one2one',
  INTERNAL_NOTE: 'internal_note',
  SUB_CONVERSATION: 'sub_conversation',
} as const;
export type ConversationKind = (typeof ConversationKind)[keyof typeof ConversationKind];
