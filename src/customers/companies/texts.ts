/*
 * Holds the texts for listing and editing companies as react-intl descriptors, which are turned
 * into strings only where they are used. Components format them with the formatMessage of useIntl,
 * and CompanyEditScreenModel, which cannot use hooks, with the shared intl object. None of the
 * texts takes a value, so the descriptor alone is enough to format them.
 */
import { defineMessages } from 'react-intl';

/**
 * The id is the key under which a translation is looked up, and defaultMessage is what appears if
 * there is none. Changing an id therefore detaches the existing translations. The id of options
 * lies outside the csg.companies prefix, so its translation is found under a common key.
 */
export const companiesMessages = defineMessages({
  title: { id: 'csg.companies.title', defaultMessage: 'Companies' },
  editOption: { id: 'csg.companies.editOption', defaultMessage: 'Edit' },
  deleteOption: { id: 'csg.companies.deleteOption', defaultMessage: 'Delete' },
  cancelOption: { id: 'csg.companies.cancelOption', defaultMessage: 'Cancel' },
  searchPlaceholder: { id: 'csg.companies.searchPlaceholder', defaultMessage: 'Search companies' },
  options: { id: 'common.options', defaultMessage: 'Options' },
});

/**
 * Most of these belong to a field of the form, but errorSaveCompanyData is formatted by
 * onSaveClick before the request starts, and handed over as a finished string for the case that
 * saving fails.
 */
export const companyEditMessages = defineMessages({
  titleNew: { id: 'csg.company.edit.titleNew', defaultMessage: 'New company' },
  titleEdit: { id: 'csg.company.edit.titleEdit', defaultMessage: 'Edit company' },
  labelCountry: { id: 'csg.company.edit.labelCountry', defaultMessage: 'Country' },
  labelCity: { id: 'csg.company.edit.labelCity', defaultMessage: 'City' },
  labelWebsite: { id: 'csg.company.edit.labelWebsite', defaultMessage: 'Website' },
  labelFacebookUrl: { id: 'csg.company.edit.labelFacebookUrl', defaultMessage: 'Facebook' },
  labelTwitterUrl: { id: 'csg.company.edit.labelTwitterUrl', defaultMessage: 'Twitter' },
  labelInstagramUrl: { id: 'csg.company.edit.labelInstagramUrl', defaultMessage: 'Instagram' },
  labelLinkedinUrl: { id: 'csg.company.edit.labelLinkedinUrl', defaultMessage: 'LinkedIn' },
  placeholderName: { id: 'csg.company.edit.placeholderName', defaultMessage: 'Company name' },
  placeholderCountry: { id: 'csg.company.edit.placeholderCountry', defaultMessage: 'add country' },
  placeholderCity: { id: 'csg.company.edit.placeholderCity', defaultMessage: 'add city' },
  placeholderWebsite: { id: 'csg.company.edit.placeholderWebsite', defaultMessage: 'add url' },
  placeholderFacebookUrl: {
    id: 'csg.company.edit.placeholderFacebookUrl',
    defaultMessage: 'add Facebook url',
  },
  placeholderTwitterUrl: { id: 'csg.company.edit.placeholderTwitterUrl', defaultMessage: 'add Twitter url' },
  placeholderInstagramUrl: {
    id: 'csg.company.edit.placeholderInstagramUrl',
    defaultMessage: 'add Instagram url',
  },
  placeholderLinkedinUrl: {
    id: 'csg.company.edit.placeholderLinkedinUrl',
    defaultMessage: 'add LinkedIn url',
  },
  errorSaveCompanyData: {
    id: 'csg.company.edit.errorSaveCompanyData',
    defaultMessage: 'There was an error during saving company data. Please try again.',
  },
  buttonSave: { id: 'csg.company.edit.buttonSave', defaultMessage: 'Save' },
});
