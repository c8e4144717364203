import type { Affiliation } from 'core-client';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Member } from '../../people/members/Member';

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

  get data(): Member {
    return this.stores.conversationPeopleStore.getConversationPersonByJid(this.jid);
  }
}
