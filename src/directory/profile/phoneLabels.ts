import type { MessageDescriptor } from 'react-intl';
import { phoneLabelMessages } from './texts';

interface Formatter {
  formatMessage(message: MessageDescriptor): string;
}

/** The labels that are offered for a phone, in the app's language. A phone keeps the text that was chosen. */
export const LABELS = ({ formatMessage }: Formatter): string[] => [
  formatMessage(phoneLabelMessages.labelMobile),
  formatMessage(phoneLabelMessages.labelHome),
  formatMessage(phoneLabelMessages.labelWork),
  formatMessage(phoneLabelMessages.labelFax),
  formatMessage(phoneLabelMessages.labelOther),
];
