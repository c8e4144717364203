import { Commissioner_400Regular } from '@expo-google-fonts/commissioner/400Regular';
import { Commissioner_500Medium } from '@expo-google-fonts/commissioner/500Medium';
import { Commissioner_600SemiBold } from '@expo-google-fonts/commissioner/600SemiBold';
import { NunitoSans_400Regular } from '@expo-google-fonts/nunito-sans/400Regular';
import { NunitoSans_500Medium } from '@expo-google-fonts/nunito-sans/500Medium';
import { NunitoSans_600SemiBold } from '@expo-google-fonts/nunito-sans/600SemiBold';
import { FontDisplay, loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';
import { Platform } from 'react-native';
import { getStoredAppLanguage } from '../../app/language/getStoredAppLanguage';
import { i18n } from '../../app/language/i18n';

/** Only the browser can name a stand-in for the time until the files are there. */
const standIn = Platform.OS === 'web' ? ', system-ui, sans-serif' : '';

/** The three weights of the app's typeface; a free face of the same character where the phone doesn't have it. */
export const FACES = {
  Regular: `avenir-next-regular${standIn}`,
  Medium: `avenir-next-medium${standIn}`,
  DemiBold: `avenir-next-demi${standIn}`,
};

/** Greek has files of its own, since the others lack its letters. */
const files = (language: string) =>
  language === 'el'
    ? [Commissioner_400Regular, Commissioner_500Medium, Commissioner_600SemiBold]
    : [NunitoSans_400Regular, NunitoSans_500Medium, NunitoSans_600SemiBold];

async function loadTypeface(): Promise<void> {
  const language = i18n.textLanguage(await getStoredAppLanguage());
  const [regular, medium, demiBold] = files(language).map((uri) => ({ uri, display: FontDisplay.SWAP }));
  await loadAsync({
    'avenir-next-regular': regular!,
    'avenir-next-medium': medium!,
    'avenir-next-demi': demiBold!,
  });
}

/** Whether texts can be drawn. Android never redraws a text whose face comes late; the browser does. */
export function useTypeface(): boolean {
  const [isReady, setIsReady] = useState(Platform.OS === 'web');
  useEffect(() => {
    loadTypeface()
      .catch((error) => console.error("The typeface can't be loaded; the system's stands in", error))
      .finally(() => setIsReady(true));
  }, []);
  return isReady;
}
