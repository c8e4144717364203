import { Commissioner_400Regular } from '@expo-google-fonts/commissioner/400Regular';
import { Commissioner_500Medium } from '@expo-google-fonts/commissioner/500Medium';
import { NunitoSans_400Regular } from '@expo-google-fonts/nunito-sans/400Regular';
import { NunitoSans_500Medium } from '@expo-google-fonts/nunito-sans/500Medium';
import { NunitoSans_600SemiBold } from '@expo-google-fonts/nunito-sans/600SemiBold';
import { useEffect, useState } from 'react';
import { Platform } from 'react-native';
import { loadFonts } from '../../platform/device/fonts';

/** Only the browser can name a stand-in for the time until the files are there. */
const standIn = Platform.OS === 'web' ? ', system-ui, sans-serif' : '';

/** The three weights of the app's typeface; a free face of the same character where the phone doesn't have it. */
export const FACES = {
  Regular: `avenir-next-regular${standIn}`,
  Medium: `avenir-next-medium${standIn}`,
  DemiBold: `avenir-next-demi${standIn}`,
};

/** Greek has files of its own, since the others lack its letters. They are drawn bolder than their names tell. */
const files = (language: string) =>
  language === 'el'
    ? [Commissioner_400Regular, Commissioner_400Regular, Commissioner_500Medium]
    : [NunitoSans_400Regular, NunitoSans_500Medium, NunitoSans_600SemiBold];

async function loadTypeface(language: string): Promise<void> {
  const [regular, medium, demiBold] = files(language);
  await loadFonts({
    'avenir-next-regular': regular!,
    'avenir-next-medium': medium!,
    'avenir-next-demi': demiBold!,
  });
}

/**
 * Whether texts can be drawn, in the language given as two letters once it is known. Android never redraws a text whose
 * face comes late; the browser does.
 */
export function useTypeface(language: string | undefined): boolean {
  const [isLoaded, setIsLoaded] = useState(false);
  useEffect(() => {
    if (language) {
      loadTypeface(language)
        .catch((error) => console.error("The typeface can't be loaded; the system's stands in", error))
        .finally(() => setIsLoaded(true));
    }
  }, [language]);
  return Platform.OS === 'web' ? language !== undefined : isLoaded;
}
