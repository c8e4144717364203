/** Beside everything that stands in a list of messages. */
export const SIDE_SPACE = 18;
/** Holds the author's avatar, next to the last message of each group. */
export const AVATAR_GUTTER = 54;
