import { makeLocalId } from '../../app/localId';
import { Model, observed, saved } from '../../app/state/model';

export const AVATAR_LOAD_STATES = {
  /** Nothing was downloaded from the current address yet. */
  NOT_LOADED: 'NOT_LOADED',
  LOADING: 'LOADING',
  /** The old picture is shown during the download. */
  REFRESHING: 'REFRESHING',
  LOADED: 'LOADED',
  ERROR: 'ERROR',
  /** The person has no picture. */
  NO_IMAGE: 'NO_IMAGE',
} as const;
export type AvatarLoadState = (typeof AVATAR_LOAD_STATES)[keyof typeof AVATAR_LOAD_STATES];

/** A person's picture: its web address, and the downloaded file. */
export class CachedAvatar extends Model {
  @saved accessor url: string | null = null;
  @saved accessor state: AvatarLoadState = AVATAR_LOAD_STATES.NOT_LOADED;
  /** Changes with each new picture, so that views know when to redraw. */
  @saved accessor key = makeLocalId();
  @saved accessor id: string | undefined = undefined;
  @saved accessor localPath: string | null = null;
  /** Stale: the picture at the address may have changed. */
  @observed accessor isStale = false;

  /** After a restart, people without a picture are checked again. */
  override get isTransient(): boolean {
    return !this.url || this.state === 'NO_IMAGE';
  }

  get isLoaded(): boolean {
    return Boolean(this.url) && (this.state === 'LOADED' || this.state === 'REFRESHING');
  }
}
