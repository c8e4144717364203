import type { Conversation } from '../../messaging/conversations/Conversation';
import type { StoreRegistry } from '../../start/storeRegistry';
import type { GivenParams, ParamName } from './RouteParams';

type Find<Given> = (stores: StoreRegistry, given: NonNullable<Given>) => Given | undefined;

const findConversation: Find<Conversation | null | undefined> = ({ conversationsStore }, { id }) =>
  conversationsStore.getConversationById(id);

/** Where the stores have the models with which routes are opened. */
const finders = {
  conversation: findConversation,
  subConversation: findConversation,
  csgConversation: ({ csgConversationsStore }, { id }) => csgConversationsStore.getConversationById(id),
  participant: ({ participantsStore }, { id }) => participantsStore.getParticipantById(id),
  contact: ({ contactsStore }, contact) => contactsStore.findOriginal(contact),
  labelType: ({ labelStore }, { id }) => labelStore.labelTypes.get(id),
  phone: ({ userStore }, { id }) => userStore.phones.find((phone) => phone.id === id),
  conversationPerson: ({ conversationPeopleStore }, { jid }) => {
    const held = conversationPeopleStore.getConversationPersonByJid(jid);
    return held.isUnknown ? undefined : held;
  },
} satisfies { [Name in ParamName]?: Find<GivenParams[Name]> };

export type StoredParam = keyof typeof finders;

/** The store's own model for the one that a route was given under the name, or that one when the store has none. */
export function originalOf<Given extends GivenParams[StoredParam]>(
  stores: StoreRegistry,
  name: StoredParam,
  given: Given,
): Given {
  const find = finders[name] as Find<Given>;
  return (given && find(stores, given)) ?? given;
}
