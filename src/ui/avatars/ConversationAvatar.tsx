/*
 * Chooses what stands for a conversation and leaves the drawing to other components. A group goes
 * to `GroupAvatar`, which gets neither status nor border; a customer's conversation shows the
 * participant, with initials as the fallback; the others show a picture found by `avatarOf`, with
 * the conversation's name as the fallback.
 */
import { observer } from 'mobx-react-lite';
import type { StyleProp, ViewStyle } from 'react-native';
import type { PresenceStatus } from '../../app/appConstants';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { SizeName } from '../tokens/sizes';
import { Avatar, firstCharacter } from './Avatar';
import { GroupAvatar } from './GroupAvatar';

interface ConversationAvatarProps {
  conversation: AnyConversation;
  size?: SizeName;
  status?: PresenceStatus;
  withBorder?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The picture of any kind of conversation. */
export const ConversationAvatar = observer(({ conversation, ...look }: ConversationAvatarProps) => {
  if (conversation.isGroup) {
    return <GroupAvatar conversation={conversation} size={look.size} style={look.style} />;
  }
  if (conversation.isCSG) {
    const { participant } = conversation;
    const text = avatarInitials(participant);
    return <Avatar {...look} src={participant?.avatar} text={text} uniqueValue={participant?.jid} isCsg />;
  }
  return (
    <Avatar
      {...look}
      src={avatarOf(conversation)}
      text={conversation.name}
      uniqueValue={conversation.jid?.bare}
    />
  );
});

function avatarOf({ people, isSubConversation, firstMessage }: Conversation): string | null | undefined {
  // Without people this is undefined, and so is the result unless it is a sub-conversation;
  // `Avatar` then falls back to the name.
  const first = people[0];
  if (first?.data.type === MEMBER_TYPES.PHONE_NUMBER) {
    return first.data.avatar;
  }
  // Here the author of the first message counts, not the first of the people.
  if (isSubConversation) {
    return firstMessage?.messageAuthor.avatar;
  }
  // The member's own record comes first; the contact with the same address is only asked when that
  // has no avatar.
  return (
    first && (first.data.avatar || StoreAwareModel.stores.contactsStore.getContactByJid(first.jid)?.avatar)
  );
}

/** Fallback for a customer without a picture: the initials, then the country, then the beginning of the name. */
export function avatarInitials(participant: CsgConversation['participant']): string {
  if (!participant) {
    return '';
  }
  const { firstName, lastName, address, name } = participant;
  // A missing name adds nothing: "Ann" without a last name gives "A", and two blank names give an
  // empty string, which leads on to the country.
  const initials = firstCharacter(firstName ?? '') + firstCharacter(lastName ?? '');
  if (initials || !address.country) {
    return initials || name;
  }
  // An unknown country, or one without a code, ends at the full name, of which `Avatar` shows the
  // first two characters.
  return StoreAwareModel.stores.locationStore.getCountryByCountryName(address.country)?.shortCode || name;
}
