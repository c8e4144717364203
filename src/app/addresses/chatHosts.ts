import { chatHosts } from 'core-client/hosts';

/** The domains of the chat service, by which an address tells what kind of party it is. */
export const ChatHosts = {
  /** Team users. */
  ONE_TO_ONE_HOST: process.env.EXPO_PUBLIC_ONE_TO_ONE_HOST ?? chatHosts.ONE_TO_ONE_HOST,
  /** Group conversations and their subtopics. */
  GROUP_CONV_HOST: process.env.EXPO_PUBLIC_GROUP_CONV_HOST ?? chatHosts.GROUP_CONV_HOST,
  /** Customer-service conversations. */
  CSG_HOST: process.env.EXPO_PUBLIC_CSG_HOST ?? chatHosts.CSG_HOST,
  /** The whole address that notices come from. */
  PUBLISH_SERVICE_HOST: process.env.EXPO_PUBLIC_PUBLISH_SERVICE_HOST ?? chatHosts.PUBLISH_SERVICE_HOST,
  /** Group calls. */
  CONFERENCE_HOST: process.env.EXPO_PUBLIC_CONFERENCE_HOST ?? chatHosts.CONFERENCE_HOST,
};
