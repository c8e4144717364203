import { linkify } from '../../messaging/linkPreviews/linkify';

/** Loads the code of a conversation's screen, in pieces that are each too short to be noticed. */
export const conversationCode: readonly (() => unknown)[] = [
  // With the second link that it finds, a browser compiles the pattern of all top-level domains: once for texts in
  // Latin letters, and once for all others. That takes about as long as drawing the screen.
  () => linkify.match('kalvora.com, kalvora.com'),
  () => linkify.match('kalvora.com … kalvora.com'),
  () => require('../messages/CallLogMessage'),
  () => require('../messages/FileMessage'),
  () => require('../messages/ImageMessage'),
  () => require('../../calls/options/CallOptionsDialog'),
  () => require('../../calls/options/GroupCallOptionsDialog'),
  () => require('../composer/PhotoGallery'),
  () => require('../composer/MessageInput'),
  () => require('./MessageList'),
  () => require('./MessageItem'),
  () => require('./ConversationScreen'),
];
