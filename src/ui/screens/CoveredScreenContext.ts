import { createContext } from 'react';

/** Whether another screen lies over the one around it. */
export const CoveredScreenContext = createContext(false);
