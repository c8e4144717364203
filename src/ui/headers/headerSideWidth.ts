import { Platform } from 'react-native';

/** How much a header keeps free for the buttons at each side of its title. */
export const headerSideWidth = (): number => (Platform.OS === 'ios' ? 70 : 56);
