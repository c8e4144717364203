import { NunitoSans_400Regular } from '@expo-google-fonts/nunito-sans/400Regular';
import { NunitoSans_500Medium } from '@expo-google-fonts/nunito-sans/500Medium';
import { NunitoSans_600SemiBold } from '@expo-google-fonts/nunito-sans/600SemiBold';
import { FontDisplay, useFonts } from 'expo-font';
import { Platform } from 'react-native';

/** Only the browser can name a stand-in for the time until the files are there. */
const standIn = Platform.OS === 'web' ? ', system-ui, sans-serif' : '';

/** The three weights of the app's typeface; a free face of the same character where the phone doesn't have it. */
export const FACES = {
  Regular: `avenir-next-regular${standIn}`,
  Medium: `avenir-next-medium${standIn}`,
  DemiBold: `avenir-next-demi${standIn}`,
};

/** Whether texts can be drawn. Android never redraws a text whose face comes late; the browser does. */
export function useTypeface(): boolean {
  const [loaded, error] = useFonts({
    'avenir-next-regular': { uri: NunitoSans_400Regular, display: FontDisplay.SWAP },
    'avenir-next-medium': { uri: NunitoSans_500Medium, display: FontDisplay.SWAP },
    'avenir-next-demi': { uri: NunitoSans_600SemiBold, display: FontDisplay.SWAP },
  });
  return loaded || error !== null || Platform.OS === 'web';
}
