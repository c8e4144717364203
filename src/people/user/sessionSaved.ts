import { sessionTokensSaved } from '../../app/session/sessionTokens';
import { flushDocuments } from '../../app/stores/savedDocuments';

/** Ends when the app can end without signing anybody out. */
export async function sessionSaved(): Promise<void> {
  await Promise.all([flushDocuments(), sessionTokensSaved()]);
}
