/*
 * Signs people up and in with an account at another provider, and connects or disconnects such
 * accounts. Each token first goes through profileBehind, which turns it into a profile or refuses
 * it. The table social_accounts then tells which user the profile belongs to. A sign-in needs an
 * existing connection, while a sign-up adds the user and connects the profile in one go.
 */
import type { Provider, SocialProfile } from 'core-client';
import * as v from 'valibot';
import { userAddress } from '../../messaging/addresses.ts';
import { addUser } from '../../people/newUsers.ts';
import { notFound, Refusal } from '../../refusal.ts';
import { openSession } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { isThisMachine } from '../../web/addresses.ts';
import { email, id, optional, text, unused } from '../arguments.ts';
import { forAnyone, forUser, type Handlers, type Request } from '../operation.ts';

const provider = v.picklist(['facebook', 'google', 'linkedin', 'apple']);

/**
 * No real provider knows this service, so it accepts the app's development sign-in, whose tokens are
 * "dev:<provider>:<id>:<email>:<first name>:<last name>". Real tokens are refused. Security: so is everybody else in the
 * network, since these tokens can be made up.
 */
function profileBehind(
  { connection }: Request,
  token: string,
  expected: Provider,
  userId?: string,
): SocialProfile {
  // Missing parts become empty, so "dev:google:42" is enough for a sign-in. A colon within a name
  // would shift or cut what follows.
  const [kind, providerName, app_id = '', address = '', first_name = '', last_name = ''] = token.split(':');
  // If the client also names the user's id at the provider, it has to be the one in the token.
  const isValid = kind === 'dev' && providerName === expected && app_id && (!userId || userId === app_id);
  if (!isValid || !isThisMachine(connection.ipAddress)) {
    throw new Refusal('This sign-in was not accepted.', 403);
  }
  return {
    app_id,
    app_name: expected,
    email: address,
    first_name,
    last_name,
    display_name: `${first_name} ${last_name}`.trim(),
    picture_url: '',
    profile_url: '',
  };
}

/**
 * Provider and id together identify an account, since two providers may use the same id.
 */
function userOf(site: Site, { app_name, app_id }: SocialProfile): string | undefined {
  return site.db.one<{ user_id: string }>(
    'SELECT user_id FROM social_accounts WHERE provider = ? AND provider_user_id = ?',
    app_name,
    app_id,
  )?.user_id;
}

function connect(site: Site, userId: string, profile: SocialProfile): void {
  const owner = userOf(site, profile);
  // An account that is already the user's own passes, and its stored profile is replaced below.
  if (owner && owner !== userId) {
    throw new Refusal('This account is connected to somebody else.', 409);
  }
  // A user has at most one account per provider, so connecting a second one replaces the first.
  site.db.run('DELETE FROM social_accounts WHERE user_id = ? AND provider = ?', userId, profile.app_name);
  site.db.insert('social_accounts', {
    provider: profile.app_name,
    provider_user_id: profile.app_id,
    user_id: userId,
    profile: JSON.stringify(profile),
  });
}

interface SocialSignup {
  email: string;
  first_name: string;
  last_name: string;
  country?: string;
  language?: string;
}

function signUpWith(site: Site, profile: SocialProfile, signup: SocialSignup): string {
  // There is neither password nor number. An empty name in the form falls back to that of the
  // profile, whereas country and language only get a default when they are missing.
  const jid = addUser(site, {
    email: signup.email,
    firstName: signup.first_name || profile.first_name,
    lastName: signup.last_name || profile.last_name,
    password: null,
    number: null,
    country: signup.country ?? '',
    language: signup.language ?? 'eng',
  });
  // The part of the address before the @ is the user's id, which is what the table stores.
  connect(site, jid.split('@', 1)[0]!, profile);
  return jid;
}

/** Apple only sends name and e-mail the first time, while the app signs up with each sign-in. */
function signUpWithApple(request: Request, token: string, signup: SocialSignup): void {
  const { site } = request;
  const profile = profileBehind(request, token, 'apple');
  // Later sign-ins end here without an error and without a change. No session is opened in either
  // case; that is left to socialLogin.
  if (userOf(site, profile)) {
    return;
  }
  // The form goes before the token. The check is made here because the form's e-mail is optional
  // and has only been checked as text, and addUser gets the trimmed, lower-case result.
  const address = v.safeParse(email, signup.email || profile.email);
  if (!address.success) {
    throw new Refusal('Apple has not told your e-mail address.');
  }
  signUpWith(site, profile, { ...signup, email: address.output });
}

/**
 * Null counts as missing here and becomes undefined, which the defaults of appleSignup need, as
 * they don't apply to null.
 */
const appleNames = { first_name: optional(text), last_name: optional(text), email: optional(text) };

const appleSignup = ({ first_name = '', last_name = '', email: address = '' }: Partial<SocialSignup>) => ({
  first_name,
  last_name,
  email: address,
});

export const social: Handlers<'Auth'> = {
  socialLogin: forAnyone(
    [v.object({ type: provider, token: text, user_id: optional(id) })],
    (request, { type, token, user_id }) => {
      const { site } = request;
      // The profile is checked before the search, so a refused token doesn't reveal whether an
      // account is connected.
      const userId = userOf(site, profileBehind(request, token, type, user_id));
      if (!userId) {
        throw new Refusal(
          'This account is not connected yet. Sign in with e-mail and password to connect it, or create an account.',
          404,
        );
      }
      return openSession(site, userAddress(userId));
    },
  ),

  createSocialSignup: forAnyone(
    [
      v.object({
        type: v.picklist(['facebook', 'google', 'linkedin']),
        email,
        // Some people have only one name, and providers may send none.
        first_name: text,
        last_name: text,
        country: text,
        language: text,
        social_details: v.object({ user_id: id, token: text }),
        platform: unused,
      }),
    ],
    (request, { type, social_details, ...signup }) => {
      const { site } = request;
      const profile = profileBehind(request, social_details.token, type, social_details.user_id);
      // Has to come before signUpWith, which adds the user first and would only then find that the
      // account belongs to somebody else.
      if (userOf(site, profile)) {
        throw new Refusal('This account is already in use. Please sign in with it.', 409);
      }
      return openSession(site, signUpWith(site, profile, signup));
    },
  ),

  appleSocialSignup: forAnyone(
    [v.object({ ...appleNames, id_token: text, code: unused })],
    (request, { id_token, ...signup }) => signUpWithApple(request, id_token, appleSignup(signup)),
  ),

  appleSocialSignupWeb: forAnyone(
    [
      v.object({
        ...appleNames,
        thirdparty_details: v.object({ app_token: text, app_name: unused }),
        client_id: unused,
        interface: unused,
      }),
    ],
    (request, { thirdparty_details, ...signup }) =>
      signUpWithApple(request, thirdparty_details.app_token, appleSignup(signup)),
  ),

  getSocialConnections: forUser([], ({ site, caller }) =>
    site.db
      .all<{ profile: string }>(
        'SELECT profile FROM social_accounts WHERE user_id = ? ORDER BY provider',
        caller.id,
      )
      .map(({ profile }) => ({ profile: JSON.parse(profile) })),
  ),

  connectSocialAccount: forUser([provider, text, optional(id)], (request, type, token, userId) => {
    const profile = profileBehind(request, token, type, userId);
    // Throws if somebody else has the account, so the profile is returned only after it has been
    // connected.
    connect(request.site, request.caller.id, profile);
    return { profile };
  }),

  disconnectSocialAccount: forUser([text], ({ site, caller }, type) => {
    const removed = site.db.run(
      'DELETE FROM social_accounts WHERE user_id = ? AND provider = ?',
      caller.id,
      type,
    );
    // The type is any text here, so an unknown provider ends up as not found, just like one that
    // isn't connected.
    if (!removed) {
      throw notFound('connected account');
    }
    return {};
  }),

  /** The development sign-in uses its token as the authorisation code. */
  getLinkedInUserProfile: forAnyone([text, text], (request, code) => ({
    profile: profileBehind(request, code, 'linkedin'),
    token: { app_token: code },
  })),
};
