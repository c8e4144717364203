/*
 * Keeps one voicemail greeting per user as a WAV file, under an id derived from the user's. The
 * first read without a recording renders a default tune and stores it, so reading can write.
 * `greetingOf` decodes the same file into samples.
 */
import type { Id } from 'core-client';
import { fileById, keepFile, type StoredFile } from '../files/files.ts';
import { userAddress } from '../messaging/addresses.ts';
import type { Site } from '../site.ts';
import { tune } from '../sound/tune.ts';
import { notes } from '../sound/tunes.ts';
import { samplesOf, wavOf } from '../sound/wav.ts';

/** The destination of a call that records a user's greeting. */
export const greetingPath = 'voicemail-greeting';

const fileId = (userId: Id) => `greeting-${userId}`;

/** The greeting for callers of this user's voicemail. */
export function greetingFile(site: Site, userId: Id): StoredFile {
  return fileById(site, fileId(userId)) ?? keepGreeting(site, userId, wavOf(tune(notes.greeting)));
}

export function greetingOf(site: Site, userId: Id): Int16Array {
  return samplesOf(greetingFile(site, userId).content);
}

export function keepGreeting(site: Site, userId: Id, content: Uint8Array): StoredFile {
  // Each greeting of a user has the same id, so the old row has to go before the new one is kept.
  site.db.run('DELETE FROM files WHERE id = ?', fileId(userId));
  const upload = { name: 'greeting.wav', mediaType: 'audio/wav', content };
  return keepFile(site, userAddress(userId), null, upload, fileId(userId));
}
