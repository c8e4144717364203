/** The margin at both sides of a list of messages. */
export const SIDE_SPACE = 18;
/** The column for the author's avatar, which stands beside the last message of a group. */
export const AVATAR_GUTTER = 54;
