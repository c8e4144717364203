import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CoreClient, registerTransport } from 'core-client';
import { when } from 'mobx';
import { Service } from '../../service/src/service';
import { inProcessTransport } from '../../service/src/transport/in-process';
import { buildSettings } from '../app/buildSettings';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { AppStateService } from '../app/events/AppStateService';
import { InitialDataLoader } from '../app/initialData/InitialDataLoader';
import { flushDocuments } from '../app/stores/savedDocuments';
import { type StoreRegistry, startStores, stopStores } from '../app/stores/storeRegistry';
import { storedCredentials } from '../platform/__mocks__/credentials';
import { storedTexts } from '../platform/__mocks__/storage';

/** Of every account that the development service begins with. */
const PASSWORD = 'kalvora-dev';

let folder: string;
let service: Service | undefined;
let stores: StoreRegistry | undefined;
let others: CoreClient[] = [];

registerTransport(buildSettings.CORE_ENV, {
  filesAddress: 'http://files.test',
  open(link) {
    if (service) {
      return inProcessTransport(service).open(link);
    }
    link.onClose();
    return { send() {}, close() {} };
  },
});

// Every test has a new phone and a new service.
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kalvora-test-'));
  startService();
});

afterEach(async () => {
  await stopApp();
  await Promise.all(others.map(({ XMPP }) => XMPP.disconnect()));
  others = [];
  stopService();
  rmSync(folder, { recursive: true });
  storedTexts.clear();
  storedCredentials.clear();
});

/** The service begins with the seeded company, or goes on with what it held when it was stopped. */
export function startService(): Service {
  service = new Service({ database: join(folder, 'service.db') });
  return service;
}

export function stopService(): void {
  service?.close();
  service = undefined;
}

/** Starts all of the app but its screens, over whatever earlier starts have left on the phone. */
export async function startApp(): Promise<StoreRegistry> {
  stores = startStores();
  const { commonStore } = stores;
  ConnectionStore.init();
  await when(() => commonStore.storesInitialized);
  AppStateService.init();
  InitialDataLoader();
  return stores;
}

export async function restartApp(): Promise<StoreRegistry> {
  await flushDocuments();
  await stopApp();
  return startApp();
}

/** Signs in to the app that runs. */
export function signIn(email: string): Promise<void> {
  return stores!.userStore.login(email, PASSWORD);
}

/** Somebody else, or the same user on another device: signed in and connected. */
export async function signInElsewhere(email: string): Promise<CoreClient> {
  const client = new CoreClient({ client_id: 'kalvora-ios', secret: '', CORE_ENV: buildSettings.CORE_ENV });
  others.push(client);
  await client.Auth.login(email, PASSWORD);
  await client.XMPP.connect();
  return client;
}

async function stopApp(): Promise<void> {
  if (stores) {
    stores = undefined;
    await ConnectionStore.destroy();
    await stopStores();
  }
}
