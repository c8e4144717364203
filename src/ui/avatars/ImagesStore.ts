import { action } from 'mobx';
import { makeLocalId } from '../../app/localId';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { imageCache } from '../../platform/storage/imageCache';
import { AVATAR_LOAD_STATES, CachedAvatar } from './CachedAvatar';
import { limitConcurrency } from './limitConcurrency';

const { NOT_LOADED, LOADING, REFRESHING, LOADED, ERROR, NO_IMAGE } = AVATAR_LOAD_STATES;

/** One size is used everywhere. */
const AVATAR_RESOLUTION = '192x192';
const SCHEME = 'file://';

/** The avatars of all people. Each is downloaded once, and saved on the phone. */
export class ImagesStore extends PersistedStore {
  @savedMap(() => CachedAvatar) accessor avatars = emptyMap<CachedAvatar>();
  /**
   * Ids of team members. Few of the thousands are ever shown, so a record is only created when a view asks for the
   * avatar.
   */
  private readonly members = new Set<string>();
  /**
   * A new list shows a screenful of pictures at once, and merely asking for all of them keeps a slow phone from drawing.
   * Few connections are open to one server at a time anyway.
   */
  private readonly inTurn = limitConcurrency(4);

  @action override recoverState(): void {
    for (const [id, avatar] of this.avatars) {
      if (avatar.state === LOADING) {
        avatar.state = NOT_LOADED;
      } else if (avatar.state === REFRESHING) {
        avatar.state = avatar.localPath ? LOADED : NOT_LOADED;
      } else if (avatar.state === NOT_LOADED && !avatar.localPath && !id.includes('@')) {
        // An earlier version of the app has made one for each of thousands of colleagues. Those who are shown get another;
        // a customer's address comes only with the customer.
        this.avatars.delete(id);
      }
    }
  }

  @action resetState(): void {
    imageCache.clear().catch(console.error);
    this.avatars.clear();
    this.members.clear();
  }

  /** Without an id it yields an empty record that isn't stored. */
  @action getAvatar(id?: string | null): CachedAvatar {
    const known = id ? this.avatars.get(id) : undefined;
    if (known) {
      return known;
    }
    const avatar = new CachedAvatar();
    if (id) {
      avatar.id = id;
      this.avatars.set(id, avatar);
      if (this.members.has(id)) {
        this.makeAvatar({ id });
      }
    }
    return avatar;
  }

  /**
   * Call it when the service has sent the team member, whose picture can be found by the id alone. It may have changed
   * while there was no connection; since then `reloadAvatar` is called for each that changes.
   */
  renewMember(id: string): void {
    this.members.add(id);
    const known = this.avatars.get(id);
    if (known?.url) {
      known.isStale ||= !this.stores.peopleStore.isUpToDate;
    } else if (known) {
      // A view has asked for the avatar before the team was loaded.
      this.makeAvatar({ id });
    }
  }

  /** Marks the picture as stale. It is reloaded when it is next shown, and the old one is shown until then. */
  @action expireAvatar(id: string): void {
    this.getAvatar(id).isStale = true;
  }

  /** Sets the address of a team member's or customer's picture, without downloading it. */
  async makeAvatar({
    id,
    isParticipant = false,
  }: {
    id: string;
    isParticipant?: boolean;
  }): Promise<CachedAvatar> {
    const { Auth, User } = await getCoreClient();
    const url = isParticipant
      ? Auth.getParticipantAvatarUrl(id, AVATAR_RESOLUTION)
      : User.getAvatarUrl(id, AVATAR_RESOLUTION);
    return this.makeCustomAvatar(url, id);
  }

  /** The same with a known address. */
  @action makeCustomAvatar(url: string, id: string = url): CachedAvatar {
    const avatar = this.getAvatar(id || url);
    avatar.state = NOT_LOADED;
    avatar.url = url;
    return avatar;
  }

  reloadAvatar(id: string): void {
    this.resolveAvatar(id, true);
  }

  /** The user has changed or removed their picture. */
  @action replaceAvatar(id: string, url: string | null): void {
    const avatar = this.getAvatar(id);
    this.keep(avatar, null);
    if (url) {
      avatar.url = url;
      this.resolveAvatar(id, true);
    } else {
      // The address stays: the user may set a new picture on another phone. Race: a new record, since the former
      // picture may be on its way.
      this.avatars.set(id, Object.assign(new CachedAvatar(), { id, url: avatar.url, state: NO_IMAGE }));
    }
  }

  /** Downloads the picture if that is necessary. */
  @action resolveAvatar(id: string, force = false): void {
    const avatar = this.getAvatar(id);
    const { url, state, isStale } = avatar;
    const isDue = force || isStale || state === NOT_LOADED || state === ERROR;
    if (!url || !/^https?:\/\//i.test(url) || !isDue) {
      return;
    }
    avatar.isStale = false;
    const hasFormer = state === LOADED || state === REFRESHING;
    avatar.state = hasFormer ? REFRESHING : LOADING;
    // Race: meanwhile the user may have signed out, or the picture may have been replaced.
    const isOutdated = () => avatar.url !== url || this.avatars.get(id) !== avatar;
    let former: string | undefined;
    const download = async () => {
      if (isOutdated()) {
        throw new Error('Nobody needs the picture any more');
      }
      former = avatar.localPath?.slice(SCHEME.length);
      return imageCache.download(url, former);
    };
    this.inTurn(download).then(
      action((path) => {
        if (isOutdated()) {
          if (path !== former) {
            remove(path);
          }
          return;
        }
        // An unchanged picture isn't redrawn, since it would flicker: all of them are checked in each connection.
        if (path !== former) {
          this.keep(avatar, `${SCHEME}${path}`);
          avatar.key = makeLocalId();
        }
        avatar.state = LOADED;
      }),
      action((error: { status?: number }) => {
        if (isOutdated()) {
          return;
        }
        if (error.status === 404) {
          this.keep(avatar, null);
          avatar.state = NO_IMAGE;
        } else {
          avatar.state = hasFormer && avatar.localPath ? LOADED : ERROR;
        }
      }),
    );
  }

  private keep(avatar: CachedAvatar, localPath: string | null): void {
    if (avatar.localPath) {
      remove(avatar.localPath.slice(SCHEME.length));
    }
    avatar.localPath = localPath;
  }
}

function remove(path: string): void {
  imageCache.remove(path).catch((error) => console.error("A picture can't be removed", error));
}
