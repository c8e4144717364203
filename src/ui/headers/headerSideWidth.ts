import { Platform } from 'react-native';

/** The width for the buttons at each side of a header's title. */
export const headerSideWidth = (): number => (Platform.OS === 'ios' ? 70 : 56);
