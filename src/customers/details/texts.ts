/*
 * Holds the react-intl messages of the customer's details, both for the read-only screen and for
 * the edit form with its model. Components format them with useIntl, while the model formats the
 * save error with the shared intl object, as it can't use hooks. Translations are found by id, and
 * defaultMessage is the text to fall back on.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The code uses the property names and the translations use the ids, so a property can be renamed
 * freely, but a changed id loses its translations. Both messages for social links need a value for
 * {social}, which the type argument of defineMessage spells out. The texts are in ICU syntax: the
 * apostrophe in "customer's" is plain text, but one right before a brace would start a quoted part
 * and stop the placeholder from being filled.
 */
export const participantDetailsMessages = defineMessages({
  labelFirstName: { id: 'csg.participant.details.labelFirstName', defaultMessage: 'First name' },
  labelLastName: { id: 'csg.participant.details.labelLastName', defaultMessage: 'Last name' },
  labelEmail: { id: 'csg.participant.details.labelEmail', defaultMessage: 'Email' },
  labelCompany: { id: 'csg.participant.details.labelCompany', defaultMessage: 'Company' },
  labelPhone: { id: 'csg.participant.details.labelPhone', defaultMessage: 'Phone' },
  labelCountry: { id: 'csg.participant.details.labelCountry', defaultMessage: 'Country' },
  labelCity: { id: 'csg.participant.details.labelCity', defaultMessage: 'City' },
  labelAddressLine1: { id: 'csg.participant.details.labelAddressLine1', defaultMessage: 'Address Line 1' },
  labelAddressLine2: { id: 'csg.participant.details.labelAddressLine2', defaultMessage: 'Address Line 2' },
  labelPostcode: { id: 'csg.participant.details.labelPostcode', defaultMessage: 'Postcode' },
  labelSocialUrl: defineMessage<{ social: string }>({
    id: 'csg.company.edit.labelSocialUrl',
    defaultMessage: '{social}',
  }),
  placeholderName: { id: 'csg.participant.details.placeholderName', defaultMessage: 'add name' },
  placeholderEmail: { id: 'csg.participant.details.placeholderEmail', defaultMessage: 'add email' },
  placeholderCompany: { id: 'csg.participant.details.placeholderCompany', defaultMessage: 'add company' },
  placeholderPhone: { id: 'csg.participant.details.placeholderPhone', defaultMessage: 'add phone' },
  placeholderCountry: { id: 'csg.participant.details.placeholderCountry', defaultMessage: 'add country' },
  placeholderCity: { id: 'csg.participant.details.placeholderCity', defaultMessage: 'City' },
  placeholderAddressLine1: {
    id: 'csg.participant.details.placeholderAddressLine1',
    defaultMessage: 'Address Line 1',
  },
  placeholderAddressLine2: {
    id: 'csg.participant.details.placeholderAddressLine2',
    defaultMessage: 'Address Line 2',
  },
  placeholderPostcode: { id: 'csg.participant.details.placeholderPostcode', defaultMessage: 'Postcode' },
  placeholderSocialUrl: defineMessage<{ social: string }>({
    id: 'csg.company.edit.placeholderSocialUrl',
    defaultMessage: 'add {social} url',
  }),
  edit: { id: 'csg.participant.details.edit.buttonEditAvatar', defaultMessage: 'Edit' },
  buttonSave: { id: 'csg.participant.details.edit.buttonSave', defaultMessage: 'Save' },
  errorSaveParticipantData: {
    id: 'csg.participant.details.edit.errorSaveParticipantData',
    defaultMessage: "There was an error during saving the customer's data. Please try again.",
  },
});
