/*
 * Holds the react-intl descriptors for the connected accounts screen, its action sheets and its
 * error messages.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * Both error texts need accountType, which the model fills with the result of nameOf and not with
 * the raw type. Translations have to keep that placeholder. The button and the sheet's header have
 * separate ids, as their capitals differ.
 */
export const connectedAccountsMessages = defineMessages({
  title: { id: 'settings.accounts.title', defaultMessage: 'Connected Accounts' },
  subtitle: { id: 'settings.accounts.subtitle', defaultMessage: 'Manage your connected social accounts' },
  connectAccount: { id: 'settings.accounts.optionConnectAccount', defaultMessage: 'connect account' },
  connectAccountHeader: {
    id: 'settings.accounts.optionConnectAccountHeader',
    defaultMessage: 'Connect account',
  },
  removeAccount: { id: 'settings.accounts.optionRemoveAccount', defaultMessage: 'Remove account' },
  errorConnect: defineMessage<{ accountType: string }>({
    id: 'settings.accounts.errorConnect',
    defaultMessage: 'There was an error during connecting your {accountType} account. Please try again',
  }),
  errorDisconnect: defineMessage<{ accountType: string }>({
    id: 'settings.accounts.errorDisconnect',
    defaultMessage: 'There was an error during disconnecting your {accountType} account. Please try again',
  }),
});
