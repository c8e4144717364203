/*
 * Lists a found file and offers its download after a long press; a short press has no handler. The
 * download goes from the message to its archived record, from there to the file reference, and
 * then waits for the address that is to be opened. A rejection and a false result of openUrl end
 * in the same error handling.
 */
import { when } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { FileReference } from '../../messaging/files/FileReference';
import { getMessageDetailsByArchiveId } from '../../messaging/messages/getMessageDetailsByArchiveId';
import type { Message } from '../../messaging/messages/Message';
import { openUrl } from '../../platform/links/openUrl';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { icon_document } from '../../ui/images/icons';
import type { FoundFile } from '../SearchResultItem';
import { searchResultsMessages } from '../texts';
import { SearchRow } from './SearchRow';

/**
 * How long the file's address may take to appear. After these ten seconds `when` rejects.
 */
const LONGEST_WAIT_MS = 10_000;

export function FileRow({ searchData: { displayName, value } }: { searchData: FoundFile }) {
  return (
    <SearchRow
      picture={<IconAvatar size="small" src={icon_document} />}
      text={displayName}
      onLongPress={() =>
        showActionSheet([
          { text: intl.formatMessage(searchResultsMessages.download), callback: () => downloadFile(value) },
          { text: intl.formatMessage(commonMessages.cancel), cancel: true },
        ])
      }
    />
  );
}

async function downloadFile(message: Message): Promise<void> {
  // openUrl gets the promise and not the finished address, so it is called before the lookup is
  // done.
  const isOpened = await openUrl(addressOf(message)).catch(() => false);
  if (!isOpened) {
    handleApiError({});
  }
}

async function addressOf(message: Message): Promise<string> {
  const record = await getMessageDetailsByArchiveId(message);
  // A missing record gives undefined here, so it ends in the same error as a record without a
  // file.
  const reference = record?.references.find(({ type }) => type === 'file');
  if (!reference) {
    throw new Error('The file is gone');
  }
  // It loads the file's address by itself.
  const file = FileReference.deserialize(reference, message.convId, message.csgId);
  // `when` checks again as the observed url changes, so the return is reached only with an address
  // that isn't empty.
  await when(() => file.url !== '', { timeout: LONGEST_WAIT_MS });
  return file.url;
}
