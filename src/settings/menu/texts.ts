/*
 * Texts for the main settings tab and for the personal settings screen, kept as two sets so that
 * each screen imports its own. Ids are the keys for translations, and the default messages serve
 * where a locale has none.
 */
import { defineMessages } from 'react-intl';

/**
 * Two pairs are alternatives for one place on the screen: available or away beside the status
 * switch, and freeCredit or affiliate on the referral row. A change to one usually concerns the
 * other as well.
 */
export const settingsMessages = defineMessages({
  title: { id: 'settings.title', defaultMessage: 'Settings' },
  status: { id: 'settings.optionStatus', defaultMessage: 'My status' },
  available: { id: 'settings.optionStatusAvailable', defaultMessage: 'Available' },
  away: { id: 'settings.optionStatusAway', defaultMessage: 'Away' },
  personalSettings: { id: 'settings.optionPersonalSettings', defaultMessage: 'My settings' },
  manageCompany: { id: 'settings.optionManageCompany', defaultMessage: 'Company settings' },
  freeCredit: { id: 'settings.optionFreeCredit', defaultMessage: 'Free credit' },
  affiliate: { id: 'settings.optionAffiliate', defaultMessage: 'Affiliate' },
  helpCenter: { id: 'settings.optionHelpCenter', defaultMessage: 'Help' },
  logout: { id: 'settings.optionLogout', defaultMessage: 'Log out' },
});

/**
 * Apart from viewProfile, each text labels a row that leads to another screen. Those screens have
 * title messages of their own, so a new wording here does not change the title there.
 */
export const personalSettingsMessages = defineMessages({
  viewProfile: { id: 'settings.personal.viewProfile', defaultMessage: 'View profile' },
  notifications: { id: 'settings.personal.optionNotifications', defaultMessage: 'Notifications' },
  callsSettings: { id: 'settings.personal.optionCallsSettings', defaultMessage: 'Call settings' },
  customerService: { id: 'settings.personal.optionCustomerService', defaultMessage: 'Customer service' },
  locationAndLanguage: {
    id: 'settings.personal.optionLocationAndLanguage',
    defaultMessage: 'Location & language',
  },
  connectedAccounts: {
    id: 'settings.personal.optionConnectedAccounts',
    defaultMessage: 'Connected accounts',
  },
  password: { id: 'settings.personal.optionPassword', defaultMessage: 'Password' },
});
