/*
 * Builds the action sheet of a message and carries out what is chosen in it. Functions for labels,
 * replies and translation each yield nothing where they don't apply, and the sheet opens only if
 * some option is left. Labels and subtopics lead to another screen through the caller's navigate
 * function. Translation changes the message itself, whose state then decides which wording the
 * next menu offers.
 */
import { runInAction } from 'mobx';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Message } from '../../messaging/messages/Message';
import { MERGED_MESSAGES } from '../../people/customers/Participant';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { messageBoxMessages } from '../messages/texts';
import type { MessageRow } from './messageRows';

interface MessageInPlace extends Pick<MessageRow, 'direction' | 'message' | 'subConversation'> {
  conversation: AnyConversation;
  navigate: ScreenNavigation['navigate'];
}

interface Option {
  text: string;
  callback: () => void;
}

/** The menu of a message, after a long press on it. */
export function showMessageOptions(place: MessageInPlace): void {
  const showLabels = getLabelsAction(place);
  // An incoming message of a CSG conversation gets translation instead of the subtopic option;
  // every other message gets the subtopic option, if it applies.
  const options = [
    ...(showLabels ? [{ text: format('labelsOption'), callback: showLabels }] : []),
    ...(place.conversation.isCSG && place.direction === 'in'
      ? translationOptions(place)
      : replyOptions(place)),
  ];
  // Cancel is added only after this check, so a sheet with nothing but Cancel never opens.
  if (options.length) {
    showActionSheet([...options, { text: intl.formatMessage(commonMessages.cancel), cancel: true }]);
  }
}

const format = (key: 'createSubThread' | 'labelsOption' | 'showOriginalMessage' | 'translate') =>
  intl.formatMessage(messageBoxMessages[key]);

/** Undefined for guests, who can't use labels. */
export function getLabelsAction(place: MessageInPlace): (() => void) | undefined {
  const { navigationStore, userStore } = StoreAwareModel.stores;
  const { message, navigate } = place;
  const home = findHome(place);
  // When findHome ends at the merge view itself, no single conversation is known to hold the
  // message, so labels are left out there too.
  return userStore.userIsGuest || home.id === MERGED_MESSAGES
    ? undefined
    : () => navigate('Labels', { message, ...navigationStore.mapConversationParams(home) });
}

/** In a merge view each message is labelled in its own conversation, and so is an internal note. */
function findHome({ conversation, message, subConversation }: MessageInPlace): AnyConversation {
  // This comes first, because the search by convId below could end at another conversation than
  // the note.
  if (subConversation?.isInternalNote) {
    return subConversation;
  }
  const { conversationsInMergeView, participant } = conversation;
  // The participant's conversations are searched first, then those of the merge view. If neither
  // has the id, the open conversation is the home.
  return (
    participant?.conversations.get(message.convId ?? '') ??
    conversationsInMergeView.find(({ id }) => id === message.convId) ??
    conversation
  );
}

function replyOptions({ conversation, message, navigate, subConversation }: MessageInPlace): Option[] {
  const text = format('createSubThread');
  const open = (opened: Conversation) => navigate('SubConversation', { subConversation: opened });
  // The subtopic is created only when the option is pressed, so merely opening the menu leaves
  // nothing behind.
  if (conversation.isGroup && !subConversation) {
    const { conversationsStore } = StoreAwareModel.stores;
    const begin = () => open(conversationsStore.initSubtopic(conversation, message));
    return [{ text, callback: begin }];
  }
  // Here nothing is created: the option opens the subtopic that the row already has.
  return conversation.isCSG && subConversation ? [{ text, callback: () => open(subConversation) }] : [];
}

function translationOptions({ message }: MessageInPlace): Option[] {
  const { appViewSettingsStore, userStore } = StoreAwareModel.stores;
  const { detectedLanguage, translation } = message;
  if (
    appViewSettingsStore.conversationsTranslationsHidden ||
    !detectedLanguage ||
    detectedLanguage === userStore.languageObject?.shortLangCode
  ) {
    return [];
  }
  // The flag tells what is displayed now, so the menu offers the opposite.
  return translation.translated
    ? [{ text: format('showOriginalMessage'), callback: () => setTranslated(message, false) }]
    : [{ text: format('translate'), callback: () => translate(message, detectedLanguage) }];
}

function setTranslated(message: Message, translated: boolean): void {
  // The object is replaced, but its other fields are kept. So haveTranslation outlasts a return to
  // the original, and the next translation is shown without a new request.
  message.translation = { ...message.translation, translated };
}

async function translate(message: Message, language: string): Promise<void> {
  // Set before the request, so the menu offers the original text while the translation is still on
  // its way.
  setTranslated(message, true);
  if (message.translation.haveTranslation) {
    return;
  }
  try {
    // Retrying wouldn't help for a language that the service can't translate.
    if (StoreAwareModel.stores.locationStore.isLanguageSupportedForTranslation(language)) {
      await message.translate(language);
    }
    // After an await the code is outside any action, so the change needs its own. The translation
    // is read again here, which keeps what was changed in the meantime. After an error this step
    // is skipped, and a later attempt asks again.
    runInAction(() => {
      message.translation = { ...message.translation, haveTranslation: true };
    });
  } catch (error) {
    console.log("A message can't be translated", error);
  }
}
