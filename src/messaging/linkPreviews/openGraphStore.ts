import type { OpenGraphData as PageProperties } from 'core-client';
import { action } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap } from '../../app/state/model';

/** What a linked page says of itself. */
export type OpenGraphData = PageProperties & {
  /** The link as it stands in the message. */
  url: string;
};

/** Keeps the preview of every link that was shown since the app's start. */
class OpenGraphStore {
  readonly data = emptyMap<OpenGraphData>();
  private readonly running = new Map<string, Promise<OpenGraphData>>();

  getData(address = ''): OpenGraphData | Promise<OpenGraphData> {
    return this.data.get(address) ?? this.running.get(address) ?? this.fetchData(address);
  }

  fetchData(address: string): Promise<OpenGraphData> {
    const request = getCoreClient()
      .then(({ OpenGraph }) => OpenGraph.getOGData(address))
      .then((page) => this.keep({ ...page, url: address }))
      .finally(() => this.running.delete(address));
    this.running.set(address, request);
    return request;
  }

  @action
  private keep(preview: OpenGraphData): OpenGraphData {
    this.data.set(preview.url, preview);
    return preview;
  }
}

export const openGraphStore = new OpenGraphStore();

export function isWebAddress(address: string): boolean {
  return /^https?:\/\//i.test(address);
}

/** What a preview opens, if anything. The page chooses its "og:url": of any other kind, the link itself has to do. */
export function addressToOpen({ 'og:url': address, url }: OpenGraphData): string | undefined {
  return address && (isWebAddress(address) ? address : url);
}
