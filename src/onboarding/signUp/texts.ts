/*
 * Holds the texts of the sign-up steps as react-intl descriptors, in a group for each step and one
 * for the validation rules. Nothing is translated here: a descriptor becomes text when it is
 * passed to `formatMessage`, which looks up the id and falls back to the default message.
 * Placeholders such as `{counter}` and `{field}` are filled in by that call, so their names have
 * to match the values that the callers pass.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * `findFault` looks up a label by the field's name, so the keys `firstName`, `lastName`, `email`
 * and `password` have to stay equal to the entries of `SIGNUP_FIELDS`. The label also begins the
 * fault's message: "First name" and "should not be empty" become one sentence. The provider errors
 * are chosen by the sign-up type in `signupError`.
 */
export const signupMessages = defineMessages({
  title: { id: 'signup.initial.title', defaultMessage: 'New account' },
  divider: { id: 'signup.initial.divider', defaultMessage: 'or' },
  firstName: { id: 'signup.initial.labelFirstName', defaultMessage: 'First name' },
  lastName: { id: 'signup.initial.labelLastName', defaultMessage: 'Last name' },
  email: { id: 'signup.initial.labelEmail', defaultMessage: 'Email' },
  password: { id: 'signup.initial.labelPassword', defaultMessage: 'Password' },
  createAccount: { id: 'signup.initial.createAccount', defaultMessage: 'Create account' },
  errorRegularSignup: {
    id: 'signup.initial.errorRegularSignup',
    defaultMessage: 'There was an error during creating your account. Please try again.',
  },
  errorFacebook: {
    id: 'signup.initial.errorFacebook',
    defaultMessage: 'There was an error during connecting your Facebook account. Please try again',
  },
  errorLinkedin: {
    id: 'signup.initial.errorLinkedin',
    defaultMessage: 'There was an error during connecting your LinkedIn account. Please try again',
  },
  errorGoogle: {
    id: 'signup.initial.errorGoogle',
    defaultMessage: 'There was an error during connecting your Google account. Please try again',
  },
  signUpErrorTitle: { id: 'signup.initial.generalSignUpError', defaultMessage: 'Sign up failed' },
  termsAndConditionsPart1: {
    id: 'signup.initial.termsAndConditionsPart1',
    defaultMessage: 'By clicking this link you accept the',
  },
  termsAndConditionsPart2: {
    id: 'signup.initial.termsAndConditionsPart2',
    defaultMessage: 'terms & conditions',
  },
});

/** Those that begin with "should" follow the name of the field and a blank. */
export const validationRulesMessages = defineMessages({
  emailInUseError: { id: 'consts.validationRules.emailInUse', defaultMessage: 'Email is already in use' },
  fieldShouldBeMinimumOfCharacters: defineMessage<{ counter: number }>({
    id: 'consts.validationRules.fieldShouldBeMinimumOfCharacters',
    defaultMessage: 'should be a minimum of {counter} characters',
  }),
  fieldShouldBeMaximumOfCharacters: defineMessage<{ counter: number }>({
    id: 'consts.validationRules.fieldShouldBeMaximumOfCharacters',
    defaultMessage: 'should be a maximum of {counter} characters',
  }),
  fieldShouldNotBeEmpty: {
    id: 'consts.validationRules.fieldShouldNotBeEmpty',
    defaultMessage: 'should not be empty',
  },
  fieldShouldNotContainOnlyNumbers: {
    id: 'consts.validationRules.fieldShouldNotContainOnlyNumbers',
    defaultMessage: 'should not contain only numbers',
  },
  fieldIsInvalid: defineMessage<{ field: string }>({
    id: 'consts.validationRules.fieldIsInvalid',
    defaultMessage: '{field} is invalid',
  }),
});

/**
 * The texts of the step that asks for the phone number. The country code is confirmed there and
 * the number typed without it, as 701740699 for +46701740699.
 */
export const signupPhoneNumberMessages = defineMessages({
  title: { id: 'signup.phonenumber.title', defaultMessage: 'Your mobile number' },
  submit: { id: 'signup.phonenumber.submit', defaultMessage: 'Done' },
  body: {
    id: 'signup.phonenumber.body',
    defaultMessage: 'Confirm your country code and enter your phone number',
  },
  placeholder: { id: 'signup.phonenumber.placeholder', defaultMessage: 'mobile number' },
});

/**
 * The texts for picking another country code from a list that can be searched.
 */
export const signupSelectCountryMessages = defineMessages({
  title: { id: 'signup.selectcountry.title', defaultMessage: 'Select country code' },
  searchPlaceholder: { id: 'signup.selectcountry.searchPlaceholder', defaultMessage: 'Search' },
});

/**
 * `companyNameNotValid` is the title of the error that the company step shows when the name is
 * refused, as for a single letter.
 */
export const signupCompanyMessages = defineMessages({
  title: { id: 'signup.company.title', defaultMessage: 'What is the name of your company?' },
  placeholder: { id: 'signup.company.placeholder', defaultMessage: 'My company' },
  companyNameNotValid: {
    id: 'signup.company.companyNameNotValid',
    defaultMessage: 'Please add your company or organization name to get things rolling.',
  },
});

/**
 * The step for people whose provider gave no address. Its validation error is a whole sentence and
 * takes no label, unlike the form's "Email is invalid".
 */
export const signupEmailMessages = defineMessages({
  title: { id: 'signup.email.title', defaultMessage: 'What is your email address?' },
  placeholder: { id: 'signup.email.placeholder', defaultMessage: 'My email address' },
  emailValidationError: {
    id: 'signup.email.emailValidationError',
    defaultMessage: 'Please check that your email address is correct.',
  },
});
