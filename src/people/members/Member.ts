import type { Addr, Id } from 'core-client';
import type { PresenceStatus } from '../../app/appConstants';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { MemberType } from './memberTypes';

/** Anybody who can take part in a conversation. Screens ask the same four questions of every kind. */
export abstract class Member<Type extends MemberType = MemberType> extends StoreAwareModel {
  @saved accessor id: Id | null = null;
  /** The bare chat address. */
  @saved accessor jid: Addr | null = null;
  @saved accessor firstName: string | null = null;
  @saved accessor lastName: string | null = null;
  /** Set once, by the constructor of each kind. */
  @saved accessor type!: Type;

  /** What to call the member; empty when nothing at all is known. */
  get name(): string {
    throw this.notImplemented('name');
  }

  get presenceStatus(): PresenceStatus {
    throw this.notImplemented('presenceStatus');
  }

  /** The key of the member's picture among the avatars, or `PHONE_AVATAR_SRC`. */
  get avatar(): string | null {
    throw this.notImplemented('avatar');
  }

  get canBeCalled(): boolean {
    throw this.notImplemented('canBeCalled');
  }

  /** This is the placeholder for an unknown id or address. */
  get isUnknown(): boolean {
    return false;
  }

  /** Whether the member is none of the user's team. */
  get isMemberTypeGuest(): boolean {
    return this.stores.peopleStore.getPersonByJid(this.jid).isUnknown;
  }

  private notImplemented(operation: string): Error {
    return new Error(`${operation} not implemented in ${this.constructor.name}`);
  }
}

/** The first and the last name, or the one that is there. */
export function fullNameOf({ firstName, lastName }: Pick<Member, 'firstName' | 'lastName'>): string {
  return [firstName, lastName].filter(Boolean).join(' ');
}
