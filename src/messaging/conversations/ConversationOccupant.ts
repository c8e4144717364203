import type { Affiliation } from 'core-client';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';

/** A member of a conversation. */
export class ConversationOccupant extends StoreAwareModel {
  /** The bare chat address. */
  @saved accessor jid: string;
  /** "none" has left, or was removed; a one-to-one conversation's other member has none at all. */
  @saved accessor affiliation: Affiliation | '' | undefined;

  constructor(jid = '', affiliation?: Affiliation | '') {
    super();
    this.jid = jid;
    this.affiliation = affiliation;
  }

  get data(): ConversationPerson {
    return this.stores.conversationPeopleStore.getConversationPersonByJid(this.jid);
  }
}
