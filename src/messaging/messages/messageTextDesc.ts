import { decodeFileName } from '../files/decodeFileName';
import { FileReference } from '../files/FileReference';
import type { Message } from './Message';

/** A message in one line, as lists show it. */
export function getMessageTextDesc(message: Message): string | undefined {
  const file = message.references.find((reference) => reference instanceof FileReference);
  return file?.name ? decodeFileName(file.name) : (message.callLog?.callLogMainText ?? message.body);
}
