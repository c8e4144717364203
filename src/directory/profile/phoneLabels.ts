import type { MessageDescriptor } from 'react-intl';
import { phoneLabelMessages } from './texts';

interface Formatter {
  formatMessage(message: MessageDescriptor): string;
}

/** The default labels of phones in the app's language. A phone stores the text. */
export const LABELS = ({ formatMessage }: Formatter): string[] => [
  formatMessage(phoneLabelMessages.labelMobile),
  formatMessage(phoneLabelMessages.labelHome),
  formatMessage(phoneLabelMessages.labelWork),
  formatMessage(phoneLabelMessages.labelFax),
  formatMessage(phoneLabelMessages.labelOther),
];
