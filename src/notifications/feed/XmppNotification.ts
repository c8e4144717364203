import type { ArchiveId, Id, Notice } from 'core-client';
import { observed } from '../../app/state/model';
import { convertArchiveIdToRawTimestamp } from '../../messaging/messages/archiveTime';
import { InAppNotification } from '../InAppNotification';

/** A notice that the service has posted to the user. */
export class XmppNotification extends InAppNotification {
  override readonly isRemote = true;
  readonly convId: Id;
  readonly messageId: Id;
  readonly messageArchiveId: ArchiveId;
  /** HTML; takes the place of the text when the notice is open. */
  readonly longText: string | undefined;
  /** On the button of the open notice. */
  readonly ctaText: string | undefined;
  readonly category: string | undefined;
  /** "normal", "high" or "critical". */
  readonly criticality: string | undefined;
  readonly type: string;
  readonly timestamp: Date;
  /** As the service has sent it: notices are in its order. */
  readonly timestampRaw: string;
  readonly iosLink: string | undefined;
  readonly androidLink: string | undefined;
  readonly webAppLink: string | undefined;
  /** The path of a page of the web app. */
  readonly externalLink: string | undefined;
  readonly onClick: string | undefined;
  @observed accessor isUnread = true;

  private constructor({ conv_id, id, archiveId, subject, body, metadata, data }: Notice) {
    // By it notices of the same moment are in order.
    super({ id, archiveId, title: subject, text: body, iconName: data.icon });
    this.convId = conv_id;
    this.messageId = id;
    this.messageArchiveId = archiveId;
    this.longText = data.long_description;
    this.ctaText = data.cta_text;
    this.category = data['notif-category'];
    this.criticality = data.criticality;
    this.type = data['notif-type'];
    const archived = new Date(convertArchiveIdToRawTimestamp(archiveId) ?? 0);
    this.timestampRaw = data.create_time || archived.toISOString();
    const created = new Date(this.timestampRaw);
    this.timestamp = Number.isNaN(created.getTime()) ? archived : created;
    this.iosLink = data['ios-link'];
    this.androidLink = data['android-link'];
    this.webAppLink = data['web-app-link'];
    this.externalLink = data['external-link'];
    this.onClick = data['on-click'];
    this.isUnread = !metadata?.read;
  }

  /** Yields nothing when the record is no notice. */
  static deserialize(record: Notice): XmppNotification | undefined {
    return record.data?.['notif-type'] ? new XmppNotification(record) : undefined;
  }

  markAsRead(): void {
    this.isUnread = false;
  }

  markAsUnread(): void {
    this.isUnread = true;
  }
}
