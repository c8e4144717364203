/*
 * Answers with the preview data of a web page, from the link_previews table while the row there is
 * still good, and otherwise from the page itself, whose data is then saved for a day. A refusal
 * with code 502 becomes an empty preview, which is stored like a full one.
 */
import type { OpenGraphData } from 'core-client';
import { fileAddress, fileById } from '../files/files.ts';
import { Refusal } from '../refusal.ts';
import { openGraphOf } from '../web/openGraph.ts';
import { fetchPage } from '../web/page.ts';
import { text } from './arguments.ts';
import { forSession, type Handlers } from './operation.ts';

const dayMilliseconds = 24 * 60 * 60_000;

interface PreviewRow {
  data: string;
  image_id: string | null;
}

/** An empty preview is cached as well, so that a page that can't be reached isn't requested by every reader. */
async function preview(webAddress: string, isAnywhereAllowed: boolean): Promise<OpenGraphData> {
  try {
    return openGraphOf(await fetchPage(webAddress, isAnywhereAllowed));
  } catch (error) {
    // Other errors go on to the caller before anything is saved, so the next request for the
    // address tries the page again.
    if (error instanceof Refusal && error.code === 502) {
      return {};
    }
    throw error;
  }
}

export const openGraph: Handlers<'OpenGraph'> = {
  getOGData: forSession([text], async ({ site, connection }, webAddress) => {
    const kept = site.db.one<PreviewRow>(
      'SELECT data, image_id FROM link_previews WHERE address = ? AND good_until > ?',
      webAddress,
      site.now(),
    );
    if (kept) {
      const image = kept.image_id && fileById(site, kept.image_id);
      const data = JSON.parse(kept.data);
      // The file's address depends on the connection, so it is put over the stored data for this
      // answer instead of being kept in the JSON.
      return image ? { ...data, 'og:image': fileAddress(site, connection.filesAddress, image) } : data;
    }
    const data = await preview(webAddress, site.settings.previewPrivatePages);
    // The clock is read again after the page has been loaded, so a slow page doesn't shorten the
    // day.
    site.db.save('link_previews', ['address'], {
      address: webAddress,
      data: JSON.stringify(data),
      good_until: site.now() + dayMilliseconds,
    });
    return data;
  }),
};
