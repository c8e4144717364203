import { Commissioner_400Regular } from '@expo-google-fonts/commissioner/400Regular';
import { Commissioner_500Medium } from '@expo-google-fonts/commissioner/500Medium';
import { NunitoSans_400Regular } from '@expo-google-fonts/nunito-sans/400Regular';
import { NunitoSans_500Medium } from '@expo-google-fonts/nunito-sans/500Medium';
import { NunitoSans_600SemiBold } from '@expo-google-fonts/nunito-sans/600SemiBold';
import { useEffect, useState } from 'react';
import { Platform } from 'react-native';
import { loadFonts } from '../../platform/device/fonts';

/** Fallback in the browser until the font files are loaded. Phones can't name one. */
const standIn = Platform.OS === 'web' ? ', system-ui, sans-serif' : '';

/** The three weights of the app's typeface. Where it isn't installed, a similar free one is used. */
export const FACES = {
  Regular: `avenir-next-regular${standIn}`,
  Medium: `avenir-next-medium${standIn}`,
  DemiBold: `avenir-next-demi${standIn}`,
};

/**
 * Greek needs another font, since this one lacks its letters. That one looks bolder, so lighter weights of it are used.
 */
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
 * Whether the fonts are loaded. `language` is its two-letter code, once that is known. Android never redraws a text
 * whose font is loaded late; the browser does.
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
