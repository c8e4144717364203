import {
  EXTRA_LARGE_SIZE,
  EXTRA_SMALL_SIZE,
  LARGE_SIZE,
  MEDIUM_SIZE,
  SEMI_SMALL_SIZE,
  type SizeName,
  SMALL_SIZE,
  SUPER_SMALL_SIZE,
} from '../tokens/sizes';

/** The diameter for each size. */
export const avatarDiameters: Record<SizeName, number> = {
  superSmall: SUPER_SMALL_SIZE,
  extraSmall: EXTRA_SMALL_SIZE,
  semiSmall: SEMI_SMALL_SIZE,
  small: SMALL_SIZE,
  medium: MEDIUM_SIZE,
  large: LARGE_SIZE,
  extraLarge: EXTRA_LARGE_SIZE,
};
