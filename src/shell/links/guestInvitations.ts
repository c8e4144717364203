import { storage } from '../../platform/storage/storage';

const KEY = 'GUEST_INVITATIONS';

interface GuestInvitations {
  /** Of the links, the latest one last. */
  tokens: readonly string[];
  /** The guest's address. */
  email: string;
}

/**
 * The invitations by which a guest has come in. They outlive the guest's session and the app, so that an account which
 * the guest makes or signs in to can take the conversations over. None of this fails.
 */
export const guestInvitations = {
  async read(): Promise<GuestInvitations | undefined> {
    try {
      const text = await storage.read(KEY);
      return text === undefined ? undefined : JSON.parse(text);
    } catch (error) {
      console.error("The guest's invitations can't be read", error);
      return undefined;
    }
  },
  async keep(token: string, email: string): Promise<void> {
    const held = await guestInvitations.read();
    const others = held?.email === email ? held.tokens.filter((other) => other !== token) : [];
    const kept: GuestInvitations = { tokens: [...others, token], email };
    await storage.write(KEY, JSON.stringify(kept)).catch(console.error);
  },
  async forget(): Promise<void> {
    await storage.remove(KEY).catch(console.error);
  },
};
