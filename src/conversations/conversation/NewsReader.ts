import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import { readOut } from '../../platform/device/readOut';

/** What comes sooner after the last one waits, and is told together: how many, and the newest. */
const PAUSE_MS = 5000;

/** Reads out what the others write in an open chat, for those who don't see it come. */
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

/** The banner of a message that speaks to the user is read out by itself. */
function isNews(message: Message): boolean {
  const { jid } = StoreAwareModel.stores.userStore;
  return (
    !message.isSentByUser(jid) &&
    !message.callLog &&
    !message.conversationAction &&
    !message.userWasMentionedInMessage(jid)
  );
}
