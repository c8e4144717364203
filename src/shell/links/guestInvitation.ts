import { storage } from '../../platform/storage/storage';

const KEY = 'GUEST_INVITATION';

interface GuestInvitation {
  /** Of the link. */
  token: string;
  /** The guest's address. */
  email: string;
}

/**
 * The invitation by which a guest has come in. It outlives the guest's session and the app, so that an account which the
 * guest makes or signs in to can take the conversation over. None of this fails.
 */
export const guestInvitation = {
  async read(): Promise<GuestInvitation | undefined> {
    try {
      const text = await storage.read(KEY);
      return text === undefined ? undefined : JSON.parse(text);
    } catch (error) {
      console.error("The guest's invitation can't be read", error);
      return undefined;
    }
  },
  async keep(invitation: GuestInvitation): Promise<void> {
    await storage.write(KEY, JSON.stringify(invitation)).catch(console.error);
  },
  async forget(): Promise<void> {
    await storage.remove(KEY).catch(console.error);
  },
};
