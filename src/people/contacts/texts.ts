/*
 * Holds the translatable texts for the labels of phone numbers and e-mail addresses, with English
 * defaults.
 */
import { defineMessages } from 'react-intl';

/**
 * Phone and e-mail labels have separate ids even where the default is the same, such as 'work' and
 * 'other', so a language can word them differently. The conversion of labels caches formatted
 * texts by these descriptor objects, so each must stay one lasting object rather than be built per
 * call.
 */
export const phoneContactLabelMessages = defineMessages({
  labelPhoneCellphone: { id: 'consts.phoneContactLabels.labelPhoneCellphone', defaultMessage: 'mobile' },
  labelPhoneHome: { id: 'consts.phoneContactLabels.labelPhoneHome', defaultMessage: 'home' },
  labelPhoneWork: { id: 'consts.phoneContactLabels.labelPhoneWork', defaultMessage: 'work' },
  labelPhonePager: { id: 'consts.phoneContactLabels.labelPhonePager', defaultMessage: 'pager' },
  labelPhoneFaxWork: { id: 'consts.phoneContactLabels.labelPhoneFaxWork', defaultMessage: 'fax work' },
  labelPhoneFaxHome: { id: 'consts.phoneContactLabels.labelPhoneFaxHome', defaultMessage: 'fax home' },
  labelPhoneOther: { id: 'consts.phoneContactLabels.labelPhoneOther', defaultMessage: 'other' },
  labelEmailPrivate: { id: 'consts.phoneContactLabels.labelEmailPrivate', defaultMessage: 'private' },
  labelEmailWork: { id: 'consts.phoneContactLabels.labelEmailWork', defaultMessage: 'work' },
  labelEmailOther: { id: 'consts.phoneContactLabels.labelEmailOther', defaultMessage: 'other' },
});
