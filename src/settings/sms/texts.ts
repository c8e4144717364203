/*
 * Texts of the SMS settings screen: its title, the headings of the two number lists and the save
 * button.
 */
import { defineMessages } from 'react-intl';

export const smsSettingsMessages = defineMessages({
  title: { id: 'conversation.sms.settings.title', defaultMessage: 'SMS Settings' },
  sendFromHeader: { id: 'conversation.sms.settings.sendFromHeader', defaultMessage: 'Send with' },
  sendToHeader: { id: 'conversation.sms.settings.sendToHeader', defaultMessage: 'Send to' },
  saveButton: { id: 'conversation.sms.settings.saveButton', defaultMessage: 'Save' },
});
