import type { ServiceName } from 'core-client/operations';
import { account } from './account.ts';
import { session, signIn } from './auth/sign-in.ts';
import { archive } from './chat/archive.ts';
import { link } from './chat/link.ts';
import { lists } from './chat/lists.ts';
import { messages } from './chat/messages.ts';
import { presence } from './chat/presence.ts';
import { rooms } from './chat/rooms.ts';
import { typing } from './chat/typing.ts';
import type { Handlers, Operation } from './operation.ts';
import { user } from './user.ts';

const services: { [Service in ServiceName]?: Handlers<Service> } = {
  session,
  Auth: signIn,
  User: user,
  Account: account,
  chat: { ...link, ...messages, ...typing, ...lists, ...archive, ...rooms, ...presence },
};

/** Every operation that is served, by the name it travels under. */
export const operations = new Map(
  Object.entries(services).flatMap(([service, handlers]) =>
    Object.entries(handlers).map(([name, operation]): [string, Operation] => [
      `${service}.${name}`,
      operation,
    ]),
  ),
);
