import { action } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { isLoaded } from '../../app/loadStates';
import { fill, toRecord } from '../../app/state/model';
import { compareByTime } from '../messages/timeOrder';
import type { AnyConversation } from './AnyConversation';

const { LOADED } = LOAD_STATES;
const LOADED_MESSAGES = ['messages', 'olderMessagesBuffer', 'oldestMarker'];

/**
 * Another window on the history of a conversation, for who reads far back. It is a copy that nobody saves, and the
 * conversation itself goes on without it.
 */
export function openWindow<Kind extends AnyConversation>(conversation: Kind): Kind {
  const window = new (conversation.constructor as new () => Kind)();
  fill(window, toRecord(conversation, LOADED_MESSAGES));
  window.loadingStatus = LOADED;
  return window;
}

/** Lets a conversation go on from a window that has come to the newest message, unless it has as much itself. */
export const joinWindow = action((conversation: AnyConversation, window: AnyConversation): void => {
  const { firstLoadedXmppMessage, loadingStatus, newestMarkers } = conversation;
  const begin = window.firstLoadedXmppMessage;
  if (
    isLoaded(loadingStatus) &&
    firstLoadedXmppMessage &&
    begin &&
    compareByTime(firstLoadedXmppMessage, begin) <= 0
  ) {
    return;
  }
  const markers = [...Object.values(window.newestMarkers), ...Object.values(newestMarkers)];
  conversation.appendMessages(window.messages, markers, true);
  conversation.windowParts = window.windowParts;
  conversation.oldestMarker = window.oldestMarker;
  conversation.olderMessagesBuffer = window.olderMessagesBuffer;
  conversation.isExploited = window.isExploited;
  conversation.loadingStatus = LOADED;
});
