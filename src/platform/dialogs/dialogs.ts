import { Alert } from 'react-native';

export interface DialogButton {
  text: string;
  onPress?(): void;
  style?: 'default' | 'cancel' | 'destructive';
}

export interface Dialogs {
  /** The system's alert. Without buttons it has "OK". */
  alert(title: string, text?: string, buttons?: DialogButton[]): void;
}

export const dialogs: Dialogs = {
  alert: (title, text, buttons) => Alert.alert(title, text, buttons),
};
