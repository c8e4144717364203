import { createContext } from 'react';
import { openUrl } from '../../platform/links/openUrl';

/** Opens an address. One of the app's own is followed inside the app, and then `onHandled` runs. */
type OpenLink = (url: string, onHandled?: () => void) => void;

/** How links in dialogs are opened. The app's root provides the way that knows the app's own addresses. */
export const OpenLinkContext = createContext<OpenLink>(openUrl);
