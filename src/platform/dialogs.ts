import { Alert } from 'react-native';

export interface DialogButton {
  text: string;
  onPress?(): void;
  style?: 'default' | 'cancel' | 'destructive';
}

interface DialogOptions {
  /** Whether a press outside the dialog or on the phone's back button closes it, too. */
  cancelable?: boolean;
  onDismiss?(): void;
}

export interface Dialogs {
  /** The system's alert. Without buttons it has one that closes it. */
  alert(title: string, text?: string, buttons?: DialogButton[], options?: DialogOptions): void;
}

export const dialogs: Dialogs = {
  alert: (title, text, buttons, options) => Alert.alert(title, text, buttons, options),
};
