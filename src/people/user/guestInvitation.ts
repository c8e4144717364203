import type { CoreClient } from 'core-client';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { credentials } from '../../platform/storage/credentials';

const NAME = 'GUEST_INVITATION';

interface GuestInvitation {
  inviteToken: string;
  email: string;
}

/**
 * The invitation by which a guest has come in. It outlives the guest's session and the app, so that the account that they
 * use next can take their conversations over. Never fails.
 */
class GuestInvitationKeeper extends StoreAwareModel {
  /** `email`: of the guest, or of the account that they have left for. */
  async keep(inviteToken: string, email = this.stores.userStore.email): Promise<void> {
    const kept: GuestInvitation = { inviteToken, email };
    await credentials.write(NAME, JSON.stringify(kept)).catch(console.error);
  }

  /** Whoever is signed in now has taken the guest's place on this phone. Goes on at the next start if the app ends. */
  async handOver(): Promise<void> {
    const { notAuthorizedUserStore, userStore } = this.stores;
    const { email, uniqueLocalId, userIsGuest } = userStore;
    const { isGuest } = notAuthorizedUserStore;
    notAuthorizedUserStore.isGuest = false;
    const text = await credentials.read(NAME).catch(console.error);
    if (!text || !email || userIsGuest) {
      return;
    }
    const guest: GuestInvitation = JSON.parse(text);
    if (isGuest) {
      await this.keep(guest.inviteToken, email);
    }
    if (isGuest || guest.email.toLowerCase() === email.toLowerCase()) {
      const join = ({ InviteService }: CoreClient) =>
        InviteService.joinToConversationFromInviteLink(guest.inviteToken);
      await untilAnswered(() => userStore.ask(join));
    }
    if (uniqueLocalId === userStore.uniqueLocalId) {
      await credentials.remove(NAME).catch(console.error);
    }
  }
}

export const guestInvitation = new GuestInvitationKeeper();
