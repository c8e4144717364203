import type { Addr, Id } from 'core-client';
import { action } from 'mobx';
import { observed } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';
import type { Conversation } from '../messaging/conversations/Conversation';

/** A call as the rest of the app sees it. */
export interface Call {
  /** The other one's chat address. */
  readonly jid?: Addr;
  /** Of a call in a group. */
  readonly groupConversationId?: Id;
  /** Its sound goes through this device. */
  readonly isConnectedToThisDevice: boolean;
  readonly isPoorConnection: boolean;
  readonly isOnHold?: boolean;
  /** For how many seconds the two have been connected. */
  readonly duration?: number;
}

export class CallsStore extends PersistedStore {
  /** The call in which the user speaks. */
  @observed accessor activeCall: Call | undefined;
  @observed accessor callsOnHold: readonly Call[] = [];

  get areAllCallsOnHold(): boolean {
    return !this.activeCall && this.callsOnHold.length > 0;
  }

  /** Conversations with a call stand first in the lists; the active call comes last of them. */
  get sortedCallsToRenderOnLists(): readonly Call[] {
    return this.activeCall ? [...this.callsOnHold, this.activeCall] : this.callsOnHold;
  }

  getCallByConversation({ id, isGroup, jid }: Conversation): Call | undefined {
    return this.sortedCallsToRenderOnLists.find((call) =>
      isGroup ? call.groupConversationId === id : !call.groupConversationId && call.jid === jid?.bare,
    );
  }

  /** Nobody is called who is in a call with the user already. */
  canUserStartCall({ conversation }: { conversation: Conversation }): boolean {
    return !this.getCallByConversation(conversation);
  }

  @action
  resetState(): void {
    this.activeCall = undefined;
    this.callsOnHold = [];
  }
}
