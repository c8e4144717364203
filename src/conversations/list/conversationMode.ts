/** What the screen for new conversations creates with the chosen people. */
export const CONVERSATION_MODE = { NEW_CHAT: 'NEW_CHAT', NEW_CALL: 'NEW_CALL' } as const;
