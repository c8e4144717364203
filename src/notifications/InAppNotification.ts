import type { ArchiveId } from 'core-client';
import { Model, observed } from '../app/state/model';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { ConversationPerson } from '../people/ConversationPeopleStore';

/** The contents of a notification, all optional. */
export interface NotificationFields {
  id?: string;
  title?: string;
  text?: string;
  iconName?: string;
  conversation?: AnyConversation;
  author?: ConversationPerson | undefined;
  archiveId?: ArchiveId | undefined;
  supportsTtl?: boolean;
}

/** Something that the user is to hear of now: as a banner, or in the phone's tray while the app is out of sight. */
export class InAppNotification extends Model {
  /** There is one notification with the same id at most: the newest. */
  readonly id: string | null;
  readonly title: string | null;
  readonly text: string | null;
  readonly iconName: string | null;
  /** It is about this conversation, and opens it. */
  readonly conversation: AnyConversation | null;
  /** Shown in place of the conversation's picture. */
  readonly author: ConversationPerson | undefined;
  /** It tells of this message, and opens the conversation there. */
  readonly archiveId: ArchiveId | undefined;
  /** True for a banner that does not expire: it stays until what it tells of is over. */
  readonly supportsTtl: boolean;
  /** The banner is to go now. */
  @observed accessor ttlExpired = false;
  /** The service has posted it, as a notice. */
  readonly isRemote: boolean = false;

  constructor(fields: NotificationFields = {}) {
    super();
    this.id = fields.id ?? null;
    this.title = fields.title ?? null;
    this.text = fields.text ?? null;
    this.iconName = fields.iconName ?? null;
    this.conversation = fields.conversation ?? null;
    this.author = fields.author;
    this.archiveId = fields.archiveId;
    this.supportsTtl = fields.supportsTtl ?? false;
  }

  get isMessage(): boolean {
    return !!this.conversation && !this.supportsTtl;
  }
}
