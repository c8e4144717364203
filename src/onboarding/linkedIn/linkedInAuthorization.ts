import { LINKEDIN_CONFIGURATION } from '../../app/session/socialProviders';

const { clientID, scopes, redirectUri } = LINKEDIN_CONFIGURATION;

/** LinkedIn's page on which people sign in there and let the app know who they are. */
export function getAuthorizationUrl(state: string): string {
  const query = Object.entries({
    response_type: 'code',
    client_id: clientID,
    scope: scopes.join(' '),
    state,
    redirect_uri: redirectUri,
  }).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  return `https://www.linkedin.com/oauth/v2/authorization?${query.join('&')}`;
}

/**
 * Reads LinkedIn's answer, which opens an address of the app's own site; undefined for every other page. CSRF: an
 * answer with another `state` may be forged, and counts as an error.
 */
export function readAnswer(address: string, state: string): { code: string } | { error: string } | undefined {
  if (!address.startsWith(redirectUri)) {
    return undefined;
  }
  const answer = new URLSearchParams(address.slice(address.indexOf('?') + 1));
  if (answer.get('error')) {
    return { error: address };
  }
  const code = answer.get('code');
  return code && answer.get('state')?.replace('#!', '') === state ? { code } : { error: 'csrf' };
}
