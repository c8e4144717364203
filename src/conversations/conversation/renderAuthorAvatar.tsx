/*
 * Chooses between the conversation's avatar, for its participant, and one made from the person's
 * own name and picture, for anybody else. Both get the same size, presence status and style.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Avatar } from '../../ui/avatars/Avatar';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';

/** The avatar of an author. Customers look as in the inbox. */
export function renderAuthorAvatar(
  conversation: AnyConversation,
  { avatar, jid, name, presenceStatus }: ConversationPerson,
  style?: StyleProp<ViewStyle>,
) {
  const look = { size: 'small', status: presenceStatus, style } as const;
  const { participant } = conversation;
  // A conversation without a participant takes the second branch, whatever the jid is.
  return participant && participant.jid === jid ? (
    <ConversationAvatar conversation={conversation} {...look} />
  ) : (
    <Avatar text={name} src={avatar} uniqueValue={jid} {...look} />
  );
}
