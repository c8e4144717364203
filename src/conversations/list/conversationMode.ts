/** What the screen of new conversations begins with the people chosen there. */
export const CONVERSATION_MODE = { NEW_CHAT: 'NEW_CHAT', NEW_CALL: 'NEW_CALL' } as const;
