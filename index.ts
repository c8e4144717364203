import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { RootComponent } from './src/app/start/RootComponent';
import { startStores } from './src/app/stores/storeRegistry';
import { splashScreen } from './src/platform/splashScreen';

splashScreen.keep();
// First of all, since nothing but the splash can be shown before the stores are restored.
startStores();

AppRegistry.registerComponent('KalvoraMobile', () => RootComponent);
// The projects that Expo generates for the phones start the component that is registered here, as the browser does.
registerRootComponent(RootComponent);
