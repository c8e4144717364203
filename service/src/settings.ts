export interface Settings {
  port: number;
  host: string;
  /** A file, or ":memory:". */
  database: string;
  /** Password of the accounts that a new database begins with. */
  devPassword: string;
  /** Also preview web pages on this machine and its local network. */
  previewPrivatePages: boolean;
  /** Where the service takes its clients to be, 2 letters. */
  userCountry: string;
  accessTokenSeconds: number;
  refreshTokenSeconds: number;
  /** Where the app runs in the browser; empty when it doesn't. */
  webApp: string;
  /** How long a link that answers nothing is taken for one on which somebody listens. */
  linkPatienceSeconds: number;
  /** How long a call waits for a device that has lost its link, and a group's for whoever has called the others. */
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
