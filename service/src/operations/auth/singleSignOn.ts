/*
 * Passes a signed-in user on to a web page by a token that holds the user and a path. It is
 * exchanged either for the path with a new session or for the path alone.
 */
import { userAddress } from '../../messaging/addresses.ts';
import { Refusal } from '../../refusal.ts';
import { discard, issueToken, openToken } from '../../sessions/secrets.ts';
import { openSession } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { text } from '../arguments.ts';
import { forAnyone, forUser, type Handlers } from '../operation.ts';

export function useLink(site: Site, token: string) {
  const link = openToken(site, 'singleSignOn', token);
  if (!link) {
    throw new Refusal('This link is no longer valid.', 410);
  }
  // A link works once, whichever of the two operations uses it first.
  discard(site, token);
  return link;
}

export const singleSignOn: Handlers<'Auth'> = {
  createSSO: forUser([text], ({ site, caller, connection }, path) => ({
    'sso-token': issueToken(site, 'singleSignOn', { userId: caller.id, path }),
    base_url: connection.filesAddress,
  })),

  verifySSO: forAnyone([text], ({ site }, token) => {
    const { userId, path } = useLink(site, token);
    return { path, token: openSession(site, userAddress(userId)) };
  }),

  verifyOpenSSO: forAnyone([text], ({ site }, token) => useLink(site, token).path),
};
