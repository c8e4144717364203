import type { ArchiveId, Channel, Id, LabelIds, MessageData, Metadata, Reference } from 'core-client';
import { action, runInAction } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { outgoingWork } from '../../app/connection/outgoingWork';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { makeLocalId } from '../../app/localId';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { isRecord, saved, savedList, savedModel, savedTime } from '../../app/state/model';
import type { ConversationAddress } from '../../inbox/labels/LabelStore';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { Person } from '../../people/team/Person';
import type { LocalFile } from '../../platform/storage/files';
import { CALL_LOG, CALL_RECORDING_LOG, CallLog, type CallLogType, VOICEMAIL_LOG } from '../callLogs/CallLog';
import type { AnyConversation } from '../conversations/AnyConversation';
import { FileReference } from '../files/FileReference';
import { LabelledModel } from '../labels/LabelledModel';
import { messageWatch } from '../stores/ChangeWatch';
import { told } from '../told';
import { ACK_MAX_RESPONSE_TIME_TIMEOUT, AckStatus } from './ackStatus';
import { convertArchiveIdToRawTimestamp } from './archiveTime';
import { ConversationAction } from './ConversationAction';
import { deserializeMessageReference } from './deserializeMessageReference';
import { MessageReference } from './MessageReference';
import { PushNotificationLog } from './PushNotificationLog';
import { SmsData } from './SmsData';

interface Translation {
  text?: string;
  /** That the text was written in. */
  language?: string;
  /** The translation is shown in place of the text. */
  translated: boolean;
  haveTranslation: boolean;
}

/** What a message is built from. Stores and conversations fill it from the service's records. */
export interface MessageFields {
  convId?: Id;
  csgId?: Id;
  messageId?: Id;
  /** The service's own; leave it out for a message that the service has not archived, or gave no id for. */
  archiveId?: ArchiveId;
  timestamp?: Date | number;
  timestampRaw?: number;
  from?: string;
  body?: string;
  channel?: Channel;
  host?: string;
  convJid?: string;
  convType?: string;
  references?: readonly Partial<Reference>[];
  conversationAction?: ConversationAction;
  smsData?: SmsData;
  acknowledgedStatus?: AckStatus;
  metadata?: Metadata;
  data?: MessageData;
  labels?: LabelIds;
}

/** How the ids of messages begin that show a file while it is on its way. */
export const TEMPORARY_MESSAGE_ID = 'temp-message-id';

const NOT_TRANSLATED: Translation = { translated: false, haveTranslation: false };
const NO_METADATA: Metadata = { detections: [] };

/** One message of any conversation: text, file, call or action line. */
export class Message extends LabelledModel {
  @saved accessor convId: Id | undefined;
  /** The customer-service group of its conversation. */
  @saved accessor csgId: Id | undefined;
  @saved accessor messageId: Id | undefined;
  @saved accessor archiveId: ArchiveId | undefined;
  /** The archive id was made here, so the service can't be asked for what lies before or after it. */
  @saved accessor archiveIdIsLocal = false;
  /** The service has told under which id it keeps an own message. */
  @saved accessor archiveIdLoaded = false;
  @savedTime accessor timestamp: Date | undefined;
  /** The same in milliseconds; messages are in its order. */
  @saved accessor timestampRaw: number | undefined;
  /** The author's bare chat address. */
  @saved accessor from: string | undefined;
  @saved accessor body: string | undefined;
  @saved accessor channel: Channel | undefined;
  @saved accessor host: string | undefined;
  @saved accessor conversationJid: string | undefined;
  @savedList((raw) => (raw.type === 'file' ? FileReference : MessageReference))
  accessor references: readonly MessageReference[] = [];
  @saved accessor acknowledged: AckStatus | undefined;
  @savedModel(() => PushNotificationLog) accessor pushNotificationLog: PushNotificationLog | undefined;
  @savedModel(() => ConversationAction) accessor conversationAction: ConversationAction | undefined;
  @savedModel(() => SmsData) accessor smsData: SmsData | undefined;
  @savedModel(() => CallLog) accessor callLog: CallLog | undefined;
  @saved accessor translation = NOT_TRANSLATED;
  @saved accessor metadata = NO_METADATA;
  @told @saved accessor selectedLabelIds: readonly Id[] = [];
  /** Of a message that stands for a file on its way: where it lies on the phone. */
  @saved accessor localFile: LocalFile | undefined;
  @saved accessor toJID: string | undefined;
  @saved accessor fromJID: string | undefined;

  convType: string | undefined = undefined;
  /** Waits without an answer since the last acknowledgement. */
  ackTrial = 0;
  isUploading = false;
  private ackTimer: ReturnType<typeof setTimeout> | undefined = undefined;

  static deserialize(fields: MessageFields = {}): Message {
    const message = new Message();
    const { convId, csgId, data } = fields;
    message.convId = convId;
    message.csgId = csgId;
    message.messageId = fields.messageId;
    message.archiveId = fields.archiveId || makeLocalId();
    message.archiveIdIsLocal = !fields.archiveId;
    message.timestampRaw = fields.timestampRaw;
    const time = fields.timestamp ?? fields.timestampRaw;
    message.timestamp = time === undefined ? undefined : new Date(time);
    message.from = data?.parent_message_from || fields.from;
    message.body = fields.body;
    message.channel = fields.channel;
    message.host = fields.host;
    message.conversationJid = fields.convJid || (fields.host && `${convId}@${fields.host}`);
    message.convType = fields.convType;
    if (fields.references?.length) {
      message.references = fields.references
        .filter(isRecord)
        .map((reference: Partial<Reference>) => deserializeMessageReference(reference, convId, csgId));
    }
    message.conversationAction = fields.conversationAction;
    message.smsData = fields.smsData;
    if (fields.metadata) {
      message.setMetadata(fields.metadata);
    }
    if (data) {
      message.readData(data);
    }
    message.setLabelsFromRecord(fields.labels);
    message.acknowledged = fields.acknowledgedStatus ?? AckStatus.ACKNOWLEDGED;
    if (message.acknowledged === AckStatus.SENT) {
      message.setAckTimeout();
    }
    return message;
  }

  private readData(data: MessageData): void {
    if (data.from_jid) {
      this.fromJID = data.from_jid;
      this.toJID = data.to_jid;
    }
    const callType = callTypeOf(data);
    if (callType) {
      this.callLog = CallLog.deserialize({
        data,
        type: callType,
        conversationData: { type: this.convType, id: this.convId, jid: this.conversationJid },
      });
    } else if (data.event_data) {
      this.pushNotificationLog = PushNotificationLog.deserialize(data.event_data);
    }
  }

  get content(): string | undefined {
    return this.body;
  }

  get isSentByMe(): boolean {
    return this.isSentByUser(this.stores.userStore.jid);
  }

  isSentByUser(jid: string): boolean {
    return !!jid && jid === this.from;
  }

  get messageAuthor(): ConversationPerson {
    return this.stores.conversationPeopleStore.getConversationPersonByJid(this.from);
  }

  get peoplesMentionedInMessage(): Person[] {
    return this.references
      .filter(({ type }) => type === 'mention')
      .map(({ uri }) => this.stores.peopleStore.getPersonByJid(uri));
  }

  userWasMentionedInMessage(jid: string): boolean {
    return this.peoplesMentionedInMessage.some((person) => person.jid === jid);
  }

  /** The language that the service takes the text for. */
  get detectedLanguage(): string | undefined {
    const detections = readRecords(this.metadata.detections, (detection) => detection);
    const highest = Math.max(...detections.map(({ confidence }) => confidence));
    return detections.find(({ confidence }) => confidence === highest)?.language;
  }

  /** Sent from here, and not known to have arrived. Its author may be another: subtopics begin with a copy. */
  get isPending(): boolean {
    return this.acknowledged !== AckStatus.ACKNOWLEDGED;
  }

  /** The service knows it by its archive id. */
  get isArchived(): boolean {
    return this.acknowledged === AckStatus.ACKNOWLEDGED && !this.archiveIdIsLocal;
  }

  /** An answer may still come. */
  get isAwaitingAck(): boolean {
    return this.ackTimer !== undefined || this.isUploading;
  }

  /** The app has ended while it was being sent, before the user could be told anything. */
  get isCutOff(): boolean {
    return this.isPending && !this.isAwaitingAck && this.acknowledged !== AckStatus.ACKNOWLEDGE_TIME_OUT;
  }

  setAckTimeout(): void {
    this.ackTimer = setTimeout(() => this.endAckWait(), ACK_MAX_RESPONSE_TIME_TIMEOUT);
    outgoingWork.begin();
  }

  private stopAckTimeout(): void {
    if (this.ackTimer !== undefined) {
      clearTimeout(this.ackTimer);
      this.ackTimer = undefined;
      outgoingWork.end();
    }
  }

  @action
  private endAckWait(): void {
    this.stopAckTimeout();
    if (this.acknowledged !== AckStatus.ACKNOWLEDGED) {
      this.acknowledged = AckStatus.ACKNOWLEDGE_TIME_OUT;
      this.ackTrial += 1;
      EventBus.emit(appEventNames.MESSAGE_ACK_TIMEOUT, this);
    }
  }

  @action
  acknowledge(archiveId: ArchiveId): void {
    this.stopAckTimeout();
    this.acknowledged = AckStatus.ACKNOWLEDGED;
    this.ackTrial = 0;
    this.setArchiveId(archiveId);
  }

  /** Takes the id, and with it the time, under which the service keeps the message. */
  @action
  setArchiveId(archiveId: ArchiveId): void {
    this.archiveId = archiveId;
    this.archiveIdIsLocal = false;
    this.archiveIdLoaded = true;
    this.timestampRaw = convertArchiveIdToRawTimestamp(archiveId);
    this.timestamp = this.timestampRaw === undefined ? undefined : new Date(this.timestampRaw);
  }

  @action
  markAsResent(): void {
    this.stopAckTimeout();
    if (this.acknowledged !== AckStatus.ACKNOWLEDGED) {
      this.setAckTimeout();
      this.acknowledged = AckStatus.RESEND;
    }
  }

  /** It waits for the user: the service doesn't take it, or it would come too late. */
  @action
  markAsUnsent(): void {
    this.stopAckTimeout();
    this.acknowledged = AckStatus.ACKNOWLEDGE_TIME_OUT;
  }

  async translate(sourceLanguage: string): Promise<{ translatedText: string }> {
    const { Conversations } = await getCoreClient();
    const result = await Conversations.getMessageTranslation({
      source_language: sourceLanguage,
      target_language: this.stores.userStore.languageObject?.shortLangCode ?? undefined,
      text: this.body ?? '',
    });
    runInAction(() => {
      this.translation = { ...this.translation, text: result.translatedText, language: sourceLanguage };
    });
    return result;
  }

  noteChange(): void {
    messageWatch.mark(this.messageId!);
  }

  @action
  setMetadata(metadata: Metadata): void {
    this.metadata = { ...this.metadata, ...metadata };
  }

  /** Puts a new label of that type on the message. */
  async addLabel(conversation: AnyConversation, labelTypeId: Id): Promise<void> {
    const labelId = await this.stores.labelStore.addLabelToMessage(
      this.homeIn(conversation),
      this.messageId!,
      labelTypeId,
    );
    for (const copy of this.copiesIn(conversation)) {
      copy.addLabelId(labelId);
    }
  }

  async removeLabel(conversation: AnyConversation, labelTypeId: Id): Promise<void> {
    const labelId = this.labelIdOfType(labelTypeId);
    if (labelId) {
      await this.stores.labelStore.removeLabelFromMessage(
        this.homeIn(conversation),
        this.messageId!,
        labelId,
      );
      for (const copy of this.copiesIn(conversation)) {
        copy.dropLabelId(labelId);
      }
    }
  }

  /** With a customer's messages come those of earlier conversations, which the store may not hold. */
  private homeIn(conversation: AnyConversation): ConversationAddress {
    return conversation.isCSG && this.convId && this.conversationJid
      ? { id: this.convId, isCSG: true, jid: parseJid(this.conversationJid) }
      : conversation;
  }

  /** A window on older messages has copies of those that the conversation holds, and so have saved routes. */
  private copiesIn({ conversationsInMergeView }: AnyConversation): Set<Message> {
    const held = conversationsInMergeView.flatMap(({ messages, olderMessagesBuffer }) => [
      ...messages,
      ...olderMessagesBuffer.messages,
    ]);
    return new Set([this, ...held.filter(({ messageId }) => messageId === this.messageId)]);
  }
}

function callTypeOf(data: MessageData): CallLogType | undefined {
  if (data.voice_mail_id) {
    return VOICEMAIL_LOG;
  }
  if (data.call_recording_id) {
    return CALL_RECORDING_LOG;
  }
  return data.call_id ? CALL_LOG : undefined;
}
