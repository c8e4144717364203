import { createContext } from 'react';

/** Whether the surrounding screen is covered by another. */
export const CoveredScreenContext = createContext(false);
