export interface Settings {
  port: number;
  host: string;
  /** A file, or ":memory:". */
  database: string;
  /** The password of the accounts in the sample company. */
  devPassword: string;
  /** Also allows previews of web pages on this machine and its local network. */
  previewPrivatePages: boolean;
  /** The country in which the clients are, 2 letters. */
  userCountry: string;
  accessTokenSeconds: number;
  refreshTokenSeconds: number;
  /** The app's address in the browser; empty when there is none. */
  webApp: string;
  /** Timeout of a link that doesn't answer. */
  linkPatienceSeconds: number;
  /** Timeout of a call whose device has lost its link, and of a group's call whose caller doesn't join. */
  callPatienceSeconds: number;
}

export const defaults: Settings = {
  port: 8090,
  host: '127.0.0.1',
  database: ':memory:',
  devPassword: 'kalvora-dev',
  previewPrivatePages: false,
  userCountry: 'SE',
  accessTokenSeconds: 60 * 60,
  refreshTokenSeconds: 60 * 24 * 60 * 60,
  webApp: '',
  linkPatienceSeconds: 15,
  callPatienceSeconds: 10,
};

function port(text: string | undefined): number {
  if (!text) {
    return defaults.port;
  }
  const value = Number(text);
  if (!Number.isInteger(value) || value < 1 || value > 65535) {
    throw new Error(`KALVORA_SERVICE_PORT must be a port number, not "${text}".`);
  }
  return value;
}

export function settingsFrom(environment: NodeJS.ProcessEnv, dataFile: string): Settings {
  return {
    ...defaults,
    port: port(environment.KALVORA_SERVICE_PORT),
    host: environment.KALVORA_SERVICE_HOST || defaults.host,
    database: environment.KALVORA_SERVICE_DATABASE || dataFile,
    devPassword: environment.KALVORA_DEV_PASSWORD || defaults.devPassword,
    userCountry: environment.KALVORA_USER_COUNTRY || defaults.userCountry,
    webApp: environment.KALVORA_WEB_APP || defaults.webApp,
    previewPrivatePages: environment.KALVORA_PREVIEW_PRIVATE_PAGES === 'yes',
  };
}
