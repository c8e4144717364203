/** Nobody reacts sooner to what they see. */
export const REACTION_MS = 250;
