/*
 * Holds the texts for the invitation question and for the guest form. Each `id` is the key under
 * which a translation is looked up, and the default is shown where there is none, so changing an
 * `id` cuts the text off from its translations.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * Whoever formats the question has to pass `email`, which the type argument records.
 */
export const conversationInviteMessages = defineMessages({
  title: { id: 'views.conversation_invite.conversation_invite', defaultMessage: 'Conversation invite' },
  shouldWeAddGuest: defineMessage<{ email: string }>({
    id: 'views.conversation_invite.should_we_add_guest_to_conv',
    defaultMessage: 'Should we add this guest conversation to your signed in account {email}',
  }),
  no: { id: 'views.conversation_invite.no', defaultMessage: 'No' },
  yes: { id: 'views.conversation_invite.yes', defaultMessage: 'Yes' },
});

/**
 * As the form's subtitle, `accountExists` and `enterName` exclude each other. `signIn` labels the
 * sole button for an existing account and the second one for a guest.
 */
export const conversationInviteFormMessages = defineMessages({
  heading: defineMessage<{ company: string }>({
    id: 'views.conversation_invite_form.company_invite_information',
    defaultMessage: '{company} has invited you to a conversation.',
  }),
  enterName: {
    id: 'views.conversation_invite_form.dont_exist_user_form_information',
    defaultMessage: 'Enter your name so that we know what to call you.',
  },
  accountExists: {
    id: 'views.conversation_invite_form.exist_user_form_information',
    defaultMessage: 'We see that you already have an account. Sign in to join the conversation.',
  },
  firstName: { id: 'views.conversation_invite_form.first_name', defaultMessage: 'First name' },
  email: { id: 'views.conversation_invite_form.email', defaultMessage: 'Email' },
  joinConversation: {
    id: 'views.conversation_invite_form.join_conversation',
    defaultMessage: 'Join conversation',
  },
  signIn: { id: 'views.conversation_invite_form.sign_in', defaultMessage: 'Sign in' },
});
