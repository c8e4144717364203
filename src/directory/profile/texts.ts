/*
 * Declares the texts of the profile form, the phone labels and the result of a phone's
 * verification. A text is looked up by its `id`, and `defaultMessage` is what react-intl falls
 * back to, so a property can be renamed with its uses while an `id` has to match the translations.
 */
import { defineMessages } from 'react-intl';

/**
 * `OwnPicture` takes its failure texts from this object too. The text of `errorUpdateAvatar` is
 * also written out in the profile's test and has to change together with it.
 */
export const editPersonDetailsMessages = defineMessages({
  buttonSave: { id: 'persondetails.edit.buttonSave', defaultMessage: 'Save' },
  buttonEditAvatar: { id: 'persondetails.edit.buttonEditAvatar', defaultMessage: 'Edit' },
  placeholderPosition: { id: 'persondetails.edit.placeholderPosition', defaultMessage: 'Add title' },
  placeholderEmail: { id: 'persondetails.edit.placeholderEmail', defaultMessage: 'Add email' },
  placeholderPhone: { id: 'persondetails.edit.placeholderPhone', defaultMessage: 'Add phone' },
  labelAddPhone: { id: 'persondetails.edit.labelAddPhone', defaultMessage: 'Add Phone' },
  optionRemovePhoto: { id: 'persondetails.edit.optionRemovePhoto', defaultMessage: 'Remove' },
  optionTakePhoto: { id: 'persondetails.edit.optionTakePhoto', defaultMessage: 'Take Photo' },
  optionChoosePhoto: { id: 'persondetails.edit.optionChoosePhoto', defaultMessage: 'Choose Photo' },
  optionConfirmDeletePhoneNumber: {
    id: 'persondetails.edit.optionConfirmDeletePhoneNumber',
    defaultMessage: 'Delete',
  },
  optionCancel: { id: 'persondetails.edit.optionCancel', defaultMessage: 'Cancel' },
  errorSaveUserData: {
    id: 'persondetails.edit.errorSaveUserData',
    defaultMessage: 'There was an error during saving user data. Please try again.',
  },
  errorUpdateAvatar: {
    id: 'persondetails.edit.errorUpdateAvatar',
    defaultMessage: 'There was an error during updating your avatar. Please try again.',
  },
  errorRemoveAvatar: {
    id: 'persondetails.edit.errorRemoveAvatar',
    defaultMessage: 'There was an error during removing your avatar. Please try again.',
  },
});

/**
 * A chosen label's text is stored in the phone and compared with these later, after it was
 * lowercased and given a capital first letter. A default of two capitalised words would break
 * that: MOBILE PHONE becomes Mobile phone, and would count as a custom label.
 */
export const phoneLabelMessages = defineMessages({
  title: { id: 'persondetails.phone.title', defaultMessage: 'Phone label' },
  labelMobile: { id: 'persondetails.phone.labelMobile', defaultMessage: 'Mobile' },
  labelHome: { id: 'persondetails.phone.labelHome', defaultMessage: 'Home' },
  labelWork: { id: 'persondetails.phone.labelWork', defaultMessage: 'Work' },
  labelFax: { id: 'persondetails.phone.labelFax', defaultMessage: 'Fax' },
  labelOther: { id: 'persondetails.phone.labelOther', defaultMessage: 'Other' },
  customLabelPlaceholder: {
    id: 'persondetails.group.customLabelPlaceholder',
    defaultMessage: 'Add custom label',
  },
});

export const verifyPhoneNumberResultMessages = defineMessages({
  title: {
    id: 'persondetails.phone.verify.result.title',
    defaultMessage: 'Your phone number is verified',
  },
  subtitle: {
    id: 'persondetails.phone.verify.result.subtitle',
    defaultMessage: 'Your phone number has now been successfully verified. Thanks for getting this done!',
  },
});
