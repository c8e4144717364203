/** Diameters of avatars and round buttons. */
export const SUPER_SMALL_SIZE = 16;
export const EXTRA_SMALL_SIZE = 20;
export const SEMI_SMALL_SIZE = 32;
export const SMALL_SIZE = 40;
export const MEDIUM_SIZE = 48;
export const SEMI_LARGE_SIZE = 80;
export const LARGE_SIZE = 128;
export const EXTRA_LARGE_SIZE = 192;

/** The sizes that an avatar can have. */
export const SIZE_NAMES = [
  'superSmall',
  'extraSmall',
  'semiSmall',
  'small',
  'medium',
  'large',
  'extraLarge',
] as const;
export type SizeName = (typeof SIZE_NAMES)[number];

/** Between a screen's content and its edges, and between its header and its title. */
export const PAGE_MARGIN = 16;

/** The minimum width and height of touch targets. */
export const TOUCH_SIZE = 44;
