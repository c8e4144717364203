/*
 * Stands in for the system's alert in tests: it shows nothing and records its arguments.
 */
import type { Dialogs } from '../dialogs';

export const dialogs = {
  alert: jest.fn<void, Parameters<Dialogs['alert']>>(),
};
