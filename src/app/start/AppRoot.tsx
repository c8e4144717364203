/*
 * Draws the status bar and, below it, the navigator with the state that the navigation store
 * holds. Until the root model is hydrated and the typeface is there, an empty view in the same
 * white fills the screen. The model sets `hydrated` only after it has reset the navigation, so the
 * navigator is first drawn with a settled route.
 */
import { observer } from 'mobx-react-lite';
import { StatusBar, StyleSheet, View } from 'react-native';
import { AppNavigator } from '../../shell/navigation/AppNavigator';
import { Palette } from '../../ui/tokens/Palette';
import { useTypeface } from '../../ui/tokens/typeface';
import { useScreenModel } from '../ScreenModel';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { AppRootModel } from './AppRootModel';

/** The whole app: its screens, and what stands around and over them. */
export const AppRoot = observer(() => {
  const root = useScreenModel(() => new AppRootModel());
  const hasTypeface = useTypeface();
  const { navigationStore } = StoreAwareModel.stores;

  return (
    <>
      <StatusBar barStyle={navigationStore.statusBarStyle} />
      {root.hydrated && hasTypeface ? (
        <View style={styles.app}>
          <AppNavigator
            navigationState={navigationStore.navigationState}
            dispatch={navigationStore.dispatch}
          />
        </View>
      ) : (
        <View style={styles.app} />
      )}
    </>
  );
});

const styles = StyleSheet.create({ app: { flex: 1, backgroundColor: Palette.White } });
