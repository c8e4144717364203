/**
 * Domains and fixed addresses of the chat service. The app's build settings and the service must hold the
 * same values; these serve both unless a build sets others.
 */
export const chatHosts = {
  ONE_TO_ONE_HOST: 'chat.kalvora.example',
  GROUP_CONV_HOST: 'rooms.kalvora.example',
  CSG_HOST: 'inbox.kalvora.example',
  CONFERENCE_HOST: 'conference.kalvora.example',
  PUBLISH_SERVICE_HOST: 'notices@publish.kalvora.example',
  CONVERSATION_JID: 'notices@publish.kalvora.example',
};

/** Begins with "number.", by which the app knows the address of a phone number. */
export const PHONE_NUMBER_HOST = 'number.kalvora.example';
