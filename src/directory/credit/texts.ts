/*
 * Holds the texts of the free credit screen and of the field for copying its link, in two groups
 * so that the field does not depend on the screen.
 */
import { defineMessages } from 'react-intl';

/**
 * Used by the screen through its hook and by the screen model through the shared `intl`, since a
 * model cannot call hooks.
 */
export const addFreeCreditMessages = defineMessages({
  title: { id: 'settings.addFreeCredit.title', defaultMessage: 'Free credit' },
  affiliateTitle: { id: 'settings.addFreeCredit.affiliateTitle', defaultMessage: 'Affiliate URL' },
  regularReferTitle: { id: 'settings.addFreeCredit.regularReferTitle', defaultMessage: 'Refer us' },
  info: { id: 'settings.addFreeCredit.info', defaultMessage: 'Info' },
  tellFriendsAboutKalvora: {
    id: 'settings.addFreeCredit.tellFriendsAboutKalvora',
    defaultMessage: 'Tell friends about Kalvora',
  },
  shareWithFriends: {
    id: 'settings.addFreeCredit.shareWithFriends',
    defaultMessage: 'Share with friends',
  },
  messageSharingFailed: {
    id: 'settings.addFreeCredit.messageSharingFailed',
    defaultMessage: 'Message sharing failed',
  },
});

export const inputWithActionButtonMessages = defineMessages({
  copy: { id: 'inputWithActionButton.copy', defaultMessage: 'Copy' },
  copiedToClipboard: {
    id: 'inputWithActionButton.copiedToClipboard',
    defaultMessage: 'Copied to clipboard',
  },
});
