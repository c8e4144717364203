/*
 * Declares the texts of the details screen, which `PersonDetailsScreen` formats with `useIntl`; an
 * `id` without a translation falls back to its `defaultMessage`.
 */
import { defineMessages } from 'react-intl';

/**
 * An `id` doesn't follow from its key: `edit` has the id of an avatar button and `call` one with
 * another prefix. Translations hang on the id, so a key can be renamed without touching them.
 */
export const personDetailsMessages = defineMessages({
  labelRole: { id: 'persondetails.labelRole', defaultMessage: 'Role' },
  labelPosition: { id: 'persondetails.labelPosition', defaultMessage: 'Title' },
  labelCompany: { id: 'persondetails.labelCompany', defaultMessage: 'Company' },
  labelEmail: { id: 'persondetails.labelEmail', defaultMessage: 'Email' },
  buttonRemoveFromGroup: {
    id: 'persondetails.group.buttonRemoveFromGroup',
    defaultMessage: 'Remove from group',
  },
  buttonLeaveGroup: { id: 'persondetails.group.buttonLeaveGroup', defaultMessage: 'Leave group' },
  buttonCloseConversation: {
    id: 'persondetails.group.buttonCloseConversation',
    defaultMessage: 'Close group',
  },
  buttonVerifyPhoneNumber: { id: 'persondetails.buttonVerifyPhoneNumber', defaultMessage: 'Verify' },
  // The icons' labels for screen readers.
  write: { id: 'persondetails.write', defaultMessage: 'Write a message' },
  call: { id: 'createcall.callNumber', defaultMessage: 'Call' },
  edit: { id: 'persondetails.edit.buttonEditAvatar', defaultMessage: 'Edit' },
});
