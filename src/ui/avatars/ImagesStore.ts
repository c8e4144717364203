import { action } from 'mobx';
import { makeLocalId } from '../../app/localId';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { imageCache } from '../../platform/storage/imageCache';
import { AVATAR_LOAD_STATES, CachedAvatar } from './CachedAvatar';

const { NOT_LOADED, LOADING, REFRESHING, LOADED, ERROR, NO_IMAGE } = AVATAR_LOAD_STATES;

/** One size serves every place where an avatar is shown. */
const AVATAR_RESOLUTION = '192x192';
const SCHEME = 'file://';

/** The avatars of everybody whom the app shows, each downloaded once and kept on the device. */
export class ImagesStore extends PersistedStore {
  @savedMap(() => CachedAvatar) accessor avatars = emptyMap<CachedAvatar>();
  /** Of a team's thousands, few are ever shown: a member's picture gets its record when somebody looks at it. */
  private readonly members = new Set<string>();

  override recoverState(): void {
    for (const avatar of this.avatars.values()) {
      if (avatar.state === LOADING) {
        avatar.state = NOT_LOADED;
      } else if (avatar.state === REFRESHING) {
        avatar.state = avatar.localPath ? LOADED : NOT_LOADED;
      }
    }
  }

  @action resetState(): void {
    imageCache.clear().catch(console.error);
    this.avatars.clear();
    this.members.clear();
  }

  /** Without an id, a blank record that nobody else gets. */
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

  /** The id is that of a team member, which is all that it takes to find the picture. */
  addMember(id: string): void {
    this.members.add(id);
  }

  /** The same with a record that has just come from the service. */
  renewMember(id: string): void {
    this.addMember(id);
    const known = this.avatars.get(id);
    if (known?.url) {
      this.expireAvatar(id);
    } else if (known) {
      // Somebody looked before the team was there.
      this.makeAvatar({ id });
    }
  }

  /** There may be another picture by now. It is asked for when it is next shown; until it comes, the former one stays. */
  @action expireAvatar(id: string): void {
    this.getAvatar(id).isStale = true;
  }

  /** Tells where the picture of a team member or customer comes from; downloads nothing. */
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

  /** The same for a picture whose address is known. */
  @action makeCustomAvatar(url: string, id: string = url): CachedAvatar {
    const avatar = this.getAvatar(id || url);
    avatar.state = NOT_LOADED;
    avatar.url = url;
    return avatar;
  }

  reloadAvatar(id: string): void {
    this.resolveAvatar(id, true);
  }

  /** The user has another picture now, or none. */
  @action replaceAvatar(id: string, url: string | null): void {
    const avatar = this.getAvatar(id);
    avatar.url = url;
    this.keep(avatar, null);
    this.resolveAvatar(id, true);
  }

  /** Downloads the picture if that is due. */
  @action resolveAvatar(id: string, force = false): void {
    const avatar = this.getAvatar(id);
    const { url, state, isStale } = avatar;
    const isDue = force || isStale || state === NOT_LOADED || state === ERROR;
    if (!url || !/^https?:\/\//i.test(url) || !isDue) {
      return;
    }
    avatar.isStale = false;
    avatar.state = state === LOADED || state === REFRESHING ? REFRESHING : LOADING;
    // Meanwhile the user may have signed out, or the picture may have been replaced.
    const isOutdated = () => avatar.url !== url || this.avatars.get(id) !== avatar;
    const former = avatar.localPath?.slice(SCHEME.length);
    imageCache.download(url, former).then(
      action((path) => {
        if (isOutdated()) {
          if (path !== former) {
            remove(path);
          }
          return;
        }
        // Drawn anew, the same picture would be gone for a moment, and everybody's is asked for in each connection.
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
          avatar.state = state === LOADED && avatar.localPath ? LOADED : ERROR;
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
