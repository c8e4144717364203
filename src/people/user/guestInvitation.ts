import type { CoreClient } from 'core-client';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { credentials } from '../../platform/storage/credentials';

const NAME = 'GUEST_INVITATION';

interface GuestInvitation {
  inviteToken: string;
  /** The guest's address: whoever signs in with another one on this phone next may be somebody else. */
  email: string;
}

/**
 * The invitation by which a guest has come in. It outlives the guest's session and the app, so that an account with the
 * same address can take the guest's conversations over. Never fails.
 */
class GuestInvitationKeeper extends StoreAwareModel {
  async keep(inviteToken: string): Promise<void> {
    const kept: GuestInvitation = { inviteToken, email: this.stores.userStore.email };
    await credentials.write(NAME, JSON.stringify(kept)).catch(console.error);
  }

  /** Whoever is signed in now has taken the guest's place on this phone. Goes on at the next start if the app ends. */
  async handOver(): Promise<void> {
    const { userStore } = this.stores;
    const { email, uniqueLocalId, userIsGuest } = userStore;
    const text = await credentials.read(NAME).catch(console.error);
    if (!text || !email || userIsGuest) {
      return;
    }
    const guest: GuestInvitation = JSON.parse(text);
    if (guest.email.toLowerCase() === email.toLowerCase()) {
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
