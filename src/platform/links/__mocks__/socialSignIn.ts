/*
 * Gives each provider its own mock, which yields no identity until a test changes that.
 */
import type { SocialIdentity, SocialSignIn } from '../socialSignIn';

const signIn = () => jest.fn(async (): Promise<SocialIdentity | undefined> => undefined);

export const socialSignIn = { apple: signIn(), facebook: signIn(), google: signIn() } satisfies SocialSignIn;
