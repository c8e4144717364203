import { action } from 'mobx';
import { CONVERSATION_EXPAND_MESSAGES_SIZE, LOAD_STATES, type LoadState } from '../../app/appConstants';
import { Model, observed, saved, savedList } from '../../app/state/model';
import type { ChatMarker } from '../markers/chatMarker';
import { Message } from '../messages/Message';
import {
  type ArchiveItem,
  findNewestMessage,
  findOldestMessage,
  sortMessagesByTimestamp,
} from '../messages/timeOrder';

/** What of the archive is loaded together. */
export interface MessagePage {
  messages: readonly Message[];
  markers: readonly ChatMarker[];
}

/** Messages on one side of a conversation's window that are loaded but not shown yet, for quick scrolling. */
export class MessageBuffer extends Model {
  @savedList(() => Message) accessor messages: readonly Message[] = [];
  @saved accessor markers: readonly ChatMarker[] = [];
  /** How far the loading of messages into this buffer is. */
  @observed accessor loadingStatus: LoadState = LOAD_STATES.NOT_LOADED;

  @action
  clear(): void {
    this.messages = [];
    this.markers = [];
    this.loadingStatus = LOAD_STATES.NOT_LOADED;
  }

  @action
  pushMessages(messages: readonly Message[]): void {
    this.messages = [...this.messages, ...messages];
  }

  @action
  pushMarkers(markers: readonly ChatMarker[]): void {
    this.markers = [...this.markers, ...markers];
  }

  get newestXmppMessageInBuffer(): ArchiveItem | undefined {
    return findNewestMessage<ArchiveItem>([...this.messages, ...this.markers]);
  }

  get oldestXmppMessageInBuffer(): ArchiveItem | undefined {
    return findOldestMessage<ArchiveItem>([...this.messages, ...this.markers]);
  }

  /** Takes out what lies next to the window: of the newer messages the oldest, of the older ones the newest. */
  popMessagesAndMarkers({
    messagesCount = CONVERSATION_EXPAND_MESSAGES_SIZE,
    getOldestMessages = false,
  } = {}): MessagePage {
    return getOldestMessages
      ? this.popOldestMessagesAndMarkers(messagesCount)
      : this.popNewestMessagesAndMarkers(messagesCount);
  }

  @action
  popOldestMessagesAndMarkers(count = CONVERSATION_EXPAND_MESSAGES_SIZE): MessagePage {
    const sorted = sortMessagesByTimestamp(this.messages);
    const messages = sorted.slice(0, count);
    this.messages = sorted.slice(count);
    const oldest = messages[0]?.timestampRaw ?? 0;
    // With the last messages go all markers: no later page would come to take them along.
    const isLast = !this.messages.length;
    return { messages, markers: this.takeMarkers((time) => isLast || time <= oldest) };
  }

  @action
  popNewestMessagesAndMarkers(count = CONVERSATION_EXPAND_MESSAGES_SIZE): MessagePage {
    const sorted = sortMessagesByTimestamp(this.messages);
    const boundary = Math.max(0, sorted.length - count);
    const messages = sorted.slice(boundary);
    this.messages = sorted.slice(0, boundary);
    const oldest = messages[0]?.timestampRaw ?? 0;
    return { messages, markers: this.takeMarkers((time) => time >= oldest) };
  }

  private takeMarkers(goes: (time: number) => boolean): ChatMarker[] {
    const taken = this.markers.filter(({ timestampRaw }) => goes(timestampRaw ?? 0));
    this.markers = this.markers.filter((marker) => !taken.includes(marker));
    return taken;
  }
}
