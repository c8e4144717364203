import { ChatHosts } from '../../app/addresses/chatHosts';

/** The address of the conversation in which the service posts its notices. */
export const CONVERSATION_JID = ChatHosts.PUBLISH_SERVICE_HOST;

/** Invites the user to recommend the service, on a screen of its own. */
export const ID_TELL_A_FRIEND = 'REFERRAL';
/** Both offer to keep a number that the user is trying out. */
export const ID_KEEP_FREE_NUMBER = 'KeepTest Number';
export const ID_KEEP_FREE_NUMBER_2 = 'KEEP_TEST_NUMBER';

/** What a press on the notice does: it opens the notice's link at once. */
export const OPEN_LINK = 'open-link';

export function offersToKeepNumber({ type }: { type: string }): boolean {
  return type === ID_KEEP_FREE_NUMBER || type === ID_KEEP_FREE_NUMBER_2;
}
