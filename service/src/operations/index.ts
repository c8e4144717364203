/*
 * Gathers the handlers of all operation modules into one map from full name to operation. The
 * services object groups them by service, and the map joins each service key and handler key with
 * a dot, so getTeamCsgs under Csg is found as “Csg.getTeamCsgs”. The keys are therefore part of
 * the interface: renaming a service or a handler changes the name under which it is served.
 */
import type { ServiceName } from 'core-client/operations';
import { account } from './account.ts';
import { passwordReset } from './auth/passwordReset.ts';
import { phoneNumbers } from './auth/phoneNumbers.ts';
import { session, signIn } from './auth/signIn.ts';
import { signUp } from './auth/signUp.ts';
import { singleSignOn } from './auth/singleSignOn.ts';
import { social } from './auth/social.ts';
import { callServices } from './call/callServices.ts';
import { calls } from './call/calls.ts';
import { groupCalls } from './call/groupCalls.ts';
import { archive } from './chat/archive.ts';
import { chatLabels } from './chat/labels.ts';
import { link } from './chat/link.ts';
import { lists } from './chat/lists.ts';
import { messages } from './chat/messages.ts';
import { presence } from './chat/presence.ts';
import { pushes } from './chat/pushes.ts';
import { rooms } from './chat/rooms.ts';
import { typing } from './chat/typing.ts';
import { csgCases } from './chatCsg/cases.ts';
import { csgLabels } from './chatCsg/labels.ts';
import { csgLists } from './chatCsg/lists.ts';
import { csgMessages } from './chatCsg/messages.ts';
import { csgNotes } from './chatCsg/notes.ts';
import { csgPresence } from './chatCsg/presence.ts';
import { contacts } from './contacts.ts';
import { conversations } from './conversations.ts';
import { csg } from './csg.ts';
import { events } from './events.ts';
import { invite } from './invite.ts';
import { labels } from './labels.ts';
import { language, location } from './location.ts';
import { media } from './media.ts';
import { openGraph } from './openGraph.ts';
import type { Handlers, Operation } from './operation.ts';
import { search } from './search.ts';
import { virtualNumbers, voiceApp } from './telephony.ts';
import { user } from './user.ts';

/**
 * Services are optional in this type, so leaving out a whole service still compiles, and it is the
 * test beside this file that reports its operations. Within a service that is listed, the handlers
 * are checked against its type. Where several modules are spread into one service, a later one
 * silently replaces an earlier handler of the same name, so names must be unique across the
 * modules of a service. A new module has to be added here before its operations can be found in
 * the map.
 */
const services: { [Service in ServiceName]?: Handlers<Service> } = {
  session,
  Auth: { ...signIn, ...signUp, ...social, ...passwordReset, ...phoneNumbers, ...singleSignOn },
  User: user,
  Account: account,
  Conversations: conversations,
  VirtualNumbers: virtualNumbers,
  VoiceApp: voiceApp,
  Call: { ...calls, ...groupCalls, ...callServices },
  Csg: csg,
  LabelService: labels,
  SearchService: search,
  InviteService: invite,
  EventsService: events,
  ContactService: contacts,
  LocationService: location,
  Language: language,
  OpenGraph: openGraph,
  media,
  chat: {
    ...link,
    ...messages,
    ...typing,
    ...lists,
    ...archive,
    ...rooms,
    ...presence,
    ...pushes,
    ...chatLabels,
  },
  chatCSG: { ...csgLists, ...csgMessages, ...csgNotes, ...csgPresence, ...csgCases, ...csgLabels },
};

/** All operations by their full names. */
export const operations = new Map(
  Object.entries(services).flatMap(([service, handlers]) =>
    Object.entries(handlers).map(([name, operation]): [string, Operation] => [
      `${service}.${name}`,
      operation,
    ]),
  ),
);
