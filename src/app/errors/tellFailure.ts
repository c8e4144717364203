import { handleApiError } from './apiErrors';

/** Tells in the app's own words what has failed, whatever the service says. A cancelled operation needs none. */
export function tellFailure(error: unknown, message: string): void {
  if (!handleApiError({ error, errorHandled: true })) {
    handleApiError({ message });
  }
}
