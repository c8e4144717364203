/*
 * Draws the app at once in a language that needs no waiting, then again when the stored choice has
 * been read. The message provider has a language in both cases, whereas the app component receives
 * undefined until the reading has ended and can tell the two states apart by that. A change of the
 * device's locale restarts the user store.
 */
import { useEffect, useMemo, useState } from 'react';
import { RawIntlProvider } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { createAppIntl } from '../app/language/createAppIntl';
import { getStoredAppLanguage } from '../app/language/getStoredAppLanguage';
import { IntlHolder } from '../app/language/IntlHolder';
import { i18n } from '../app/language/i18n';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { locale } from '../platform/device/locale';
import { column } from '../ui/screens/column';
import { Palette } from '../ui/tokens/Palette';
import { AppRoot } from './AppRoot';

/** In development builds the UI kit has an address of its own in the browser. */
const isGallery =
  process.env.EXPO_PUBLIC_IS_DEV === 'true' &&
  Platform.OS === 'web' &&
  window.location.pathname === '/ui-gallery';
/**
 * Required only when the gallery is shown, so its module isn't run in the normal app.
 */
const App = isGallery ? require('../ui/gallery/UiGallery').UiGallery : AppRoot;

/** The root component: provides the language and the screen's measures. */
export function RootComponent() {
  const [knownLanguage, setKnownLanguage] = useState<string>();

  useEffect(() => {
    getStoredAppLanguage()
      .catch((error) => {
        console.error("The chosen language can't be read; the device's stands in", error);
        // Undefined goes on to textLanguage, so a failed reading is treated like a missing choice.
        return undefined;
      })
      .then((remembered) => setKnownLanguage(i18n.textLanguage(remembered)));
    // What the subscription returns becomes the effect's cleanup, run when the component goes.
    return locale.onChange(() => StoreAwareModel.stores.userStore.restart());
  }, []);

  const language = knownLanguage ?? i18n.textLanguage();
  const appIntl = useMemo(() => createAppIntl(language), [language]);

  return (
    <RawIntlProvider value={appIntl}>
      <IntlHolder>
        <View style={styles.window}>
          <SafeAreaProvider style={column}>
            <App language={knownLanguage} />
          </SafeAreaProvider>
        </View>
      </IntlHolder>
    </RawIntlProvider>
  );
}

const styles = StyleSheet.create({ window: { flex: 1, backgroundColor: Palette.LightGrey } });
