import { registerRootComponent } from 'expo';
import { View } from 'react-native';
import '../../src/start/RootComponent';
import { startStores } from '../../src/start/storeRegistry';

/** What the app's start is compared to: the same code and the same stores, with an empty view in place of the app. */
startStores();
registerRootComponent(View);
