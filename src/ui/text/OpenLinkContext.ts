import { createContext } from 'react';
import { openUrl } from '../../platform/links/openUrl';

/** Opens an address. One of the app's own is opened inside the app, and then `onHandled` is called. */
type OpenLink = (url: string, onHandled?: () => void) => void;

/** How dialogs open links. The app's root provides a function that knows the app's own addresses. */
export const OpenLinkContext = createContext<OpenLink>(openUrl);
