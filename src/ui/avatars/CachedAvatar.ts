import { makeLocalId } from '../../app/localId';
import { Model, observed, saved } from '../../app/state/model';

export const AVATAR_LOAD_STATES = {
  /** Nothing has been downloaded from the address that is known now. */
  NOT_LOADED: 'NOT_LOADED',
  LOADING: 'LOADING',
  /** The former picture is still shown. */
  REFRESHING: 'REFRESHING',
  LOADED: 'LOADED',
  ERROR: 'ERROR',
  /** The member has no picture. */
  NO_IMAGE: 'NO_IMAGE',
} as const;
export type AvatarLoadState = (typeof AVATAR_LOAD_STATES)[keyof typeof AVATAR_LOAD_STATES];

/** Somebody's picture: where it comes from, and where on the device it is. */
export class CachedAvatar extends Model {
  @saved accessor url: string | null = null;
  @saved accessor state: AvatarLoadState = AVATAR_LOAD_STATES.NOT_LOADED;
  /** Another one for every downloaded picture, so that whoever draws it knows when to draw anew. */
  @saved accessor key = makeLocalId();
  @saved accessor id: string | undefined = undefined;
  @saved accessor localPath: string | null = null;
  /** There may be another picture at the address by now. */
  @observed accessor isStale = false;

  /** Whoever has no picture is asked for one again after the next start. */
  override get isTransient(): boolean {
    return !this.url || this.state === 'NO_IMAGE';
  }

  get isLoaded(): boolean {
    return Boolean(this.url) && (this.state === 'LOADED' || this.state === 'REFRESHING');
  }
}
