import type { ArchiveRecord } from 'core-client';
import { getChatClient } from '../../app/session/coreClient';
import { ConversationKind } from '../conversations/conversationKind';
import type { Message } from './Message';

/** What the archive holds of a message that a search has found, if it is still there. */
export async function getMessageDetailsByArchiveId(
  message: Message,
): Promise<ArchiveRecord | null | undefined> {
  const chat = await getChatClient();
  const { archiveId = '', convType, convId = '', conversationJid = '', csgId = '' } = message;
  return convType === ConversationKind.CSG
    ? chat.CSG.getCsgMessageByArchiveId({ csg_id: csgId, archive_id: archiveId, conv_id: convId })
    : chat.getMessageByArchiveId({
        isGroup: convType !== ConversationKind.ONE_2_ONE,
        archiveId,
        convJid: conversationJid,
      });
}
