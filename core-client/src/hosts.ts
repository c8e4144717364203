/**
 * Domains and fixed addresses of the chat service. The app's build settings and the service must have the same values.
 * These are the defaults of both.
 */
export const chatHosts = {
  ONE_TO_ONE_HOST: 'chat.kalvora.example',
  GROUP_CONV_HOST: 'rooms.kalvora.example',
  CSG_HOST: 'inbox.kalvora.example',
  CONFERENCE_HOST: 'conference.kalvora.example',
  PUBLISH_SERVICE_HOST: 'notices@publish.kalvora.example',
  CONVERSATION_JID: 'notices@publish.kalvora.example',
};

/** The app recognises the address of a phone number by the beginning "number.". */
export const PHONE_NUMBER_HOST = 'number.kalvora.example';
