import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { splashScreen } from './src/platform/lifecycle/splashScreen';
import { RootComponent } from './src/start/RootComponent';
import { startStores } from './src/start/storeRegistry';

splashScreen.keep();
// First of all, since nothing but the splash can be shown before the stores are restored.
startStores();

AppRegistry.registerComponent('KalvoraMobile', () => RootComponent);
// The projects that Expo generates for the phones start the component that is registered here, as the browser does.
registerRootComponent(RootComponent);
