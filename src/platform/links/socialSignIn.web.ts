/*
 * Stands in for the providers' kits in a browser: two prompts make up an identity, from which a
 * development token is built. Outside development the functions reject, and only LinkedIn's is
 * absent, so that its web page is used.
 */
import { isDevelopmentBuild } from '../lifecycle/isDevelopmentBuild';
import type { SocialIdentity, SocialSignIn } from './socialSignIn';

/** A fake provider for development. Only the development service accepts its tokens. */
function signInAt(provider: string) {
  return async (): Promise<SocialIdentity | undefined> => {
    if (!isDevelopmentBuild) {
      throw new Error(`Signing in with ${provider} works on a phone only`);
    }
    const email = window.prompt(`Your e-mail address at ${provider}`, 'alex@example.com');
    // A cancelled or empty first prompt skips the second one.
    const name = email && window.prompt(`Your name at ${provider}`, 'Alex Smith');
    if (!email || !name) {
      return undefined;
    }
    // "Alex Smith" gives "Alex" and "Smith"; "Alex" alone gives an empty last name.
    const [firstName = '', ...others] = name.split(' ');
    const lastName = others.join(' ');
    const userId = email;
    return {
      accessToken: ['dev', provider, userId, email, firstName, lastName].join(':'),
      userId,
      getProfile: async () => ({ firstName, lastName, email }),
    };
  };
}

export const socialSignIn: SocialSignIn = {
  apple: signInAt('apple'),
  facebook: signInAt('facebook'),
  google: signInAt('google'),
  linkedIn: isDevelopmentBuild ? signInAt('linkedin') : undefined,
};
