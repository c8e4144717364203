/**
 * Open Graph properties of a web page, where any may be missing.
 */
export interface OpenGraphData {
  'og:url'?: string;
  'og:title'?: string;
  'og:image'?: string;
  'og:description'?: string;
  [property: string]: string | undefined;
}

export interface OpenGraphService {
  getOGData(webAddress: string): Promise<OpenGraphData>;
}
