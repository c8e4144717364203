import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import { readOut } from '../../platform/device/readOut';

/** Throttled: messages that come within this time are announced together, as their number and the newest one. */
const PAUSE_MS = 5000;

/** Lets the screen reader announce new messages in an open chat. */
export class NewsReader {
  private untold: Message[] = [];
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly isInView: () => boolean;

  constructor(isInView: () => boolean) {
    this.isInView = isInView;
  }

  add(messages: readonly Message[]): void {
    this.untold.push(...messages.filter(isNews));
    if (!this.pause) {
      this.tell();
    }
  }

  private tell = (): void => {
    this.pause = undefined;
    const news = this.untold.splice(0);
    const newest = news.at(-1);
    if (newest && this.isInView()) {
      const count = news.length > 1 && intl.formatMessage(commonMessages.newCounter, { count: news.length });
      const { name } = newest.messageAuthor;
      readOut([count, name, getMessageTextDesc(newest)].filter(Boolean).join(', '));
      this.pause = setTimeout(this.tell, PAUSE_MS);
    }
  };

  stop(): void {
    clearTimeout(this.pause);
    this.pause = undefined;
    this.untold = [];
  }
}

/** A message that mentions the user is left out, since its banner is announced already. */
function isNews(message: Message): boolean {
  const { jid } = StoreAwareModel.stores.userStore;
  return (
    !message.isSentByUser(jid) &&
    !message.callLog &&
    !message.conversationAction &&
    !message.userWasMentionedInMessage(jid)
  );
}
