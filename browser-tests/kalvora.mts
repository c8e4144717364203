import { type ChildProcess, spawn } from 'node:child_process';
import { createReadStream, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { tmpdir } from 'node:os';
import { extname, join, normalize } from 'node:path';
import packagedChromium from '@sparticuz/chromium';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { latency, servicePort, siteFolder, sitePort } from './settings.mts';
import { findFreePort, openSlowLine } from './slowLine.mts';

/** The narrow and the wide phone that every screen has to fit. */
export const phones = { narrow: { width: 375, height: 812 }, wide: { width: 414, height: 896 } };

/** The service, the app's pages and a browser, for one file of tests. */
export class Kalvora {
  readonly address = `http://localhost:${sitePort}`;
  private readonly folder = mkdtempSync(join(tmpdir(), 'kalvora-'));
  private service: ChildProcess | undefined;
  /** Where the service itself listens: behind the slow line, if there is one. */
  private ownPort = servicePort;
  private slowLine: { close(): unknown } | undefined;
  private site: Server | undefined;
  private browser: Browser | undefined;

  static async start(): Promise<Kalvora> {
    const kalvora = new Kalvora();
    try {
      if (latency) {
        kalvora.ownPort = await findFreePort();
        kalvora.slowLine = await openSlowLine(servicePort, kalvora.ownPort, latency);
      }
      await kalvora.startService();
      kalvora.site = await serveSite();
      kalvora.browser = await openBrowser();
      return kalvora;
    } catch (error) {
      // What has begun already would keep the run from ending, for example when the next port is taken.
      await kalvora.stop();
      throw error;
    }
  }

  async stop(): Promise<void> {
    await this.browser?.close();
    this.site?.close();
    this.slowLine?.close();
    await this.stopService();
    rmSync(this.folder, { recursive: true });
  }

  /** A phone of its own: another one shares neither storage nor session. */
  async openPhone(size: keyof typeof phones = 'narrow'): Promise<Page> {
    const context: BrowserContext = await this.browser!.newContext({
      viewport: phones[size],
      deviceScaleFactor: 2,
      hasTouch: true,
      permissions: ['microphone', 'camera', 'clipboard-read', 'clipboard-write'],
    });
    const page = await context.newPage();
    await page.goto(this.address);
    return page;
  }

  /** A phone of a member of the seeded team, who has signed in: "agent", "amara", ... */
  async openPhoneOf(member: string, size?: keyof typeof phones): Promise<Page> {
    const phone = await this.openPhone(size);
    await this.signIn(phone, member);
    return phone;
  }

  /** Begins on the first screen. */
  async signIn(phone: Page, member: string): Promise<void> {
    await phone.getByRole('button', { name: /Sign in/ }).click();
    await phone.getByRole('textbox', { name: 'Email' }).fill(`${member}@example.com`);
    await phone.getByRole('textbox', { name: 'Password' }).fill('kalvora-dev');
    await phone.getByRole('button', { name: 'Log in' }).click();
    await phone.getByRole('tab', { name: /^Conversations/ }).waitFor();
  }

  /** Lets happen what no client can cause: the service's control interface. */
  async control<Answer>(name: string, inputs: object = {}): Promise<Answer> {
    const response = await fetch(`http://127.0.0.1:${this.ownPort}/control/${name}`, {
      method: 'POST',
      body: JSON.stringify(inputs),
    });
    return response.json() as Promise<Answer>;
  }

  async startService(): Promise<void> {
    this.service = spawn('node', ['service/src/main.ts'], {
      stdio: ['ignore', 'pipe', 'inherit'],
      env: {
        ...process.env,
        KALVORA_SERVICE_PORT: String(this.ownPort),
        KALVORA_SERVICE_DATABASE: join(this.folder, 'service.db'),
      },
    });
    const { stdout } = this.service;
    await new Promise<void>((resolve, reject) => {
      stdout!.on('data', (text) => String(text).includes('service at') && resolve());
      this.service!.on('exit', () => reject(new Error('The development service did not start')));
    });
  }

  /** Until it goes on, all that is asked of it waits, as on a slow line. */
  pauseService(): void {
    this.service!.kill('SIGSTOP');
  }

  resumeService(): void {
    this.service!.kill('SIGCONT');
  }

  /** Ends it at once, as a crash would. */
  async stopService(): Promise<void> {
    const service = this.service;
    this.service = undefined;
    if (service && service.exitCode === null) {
      await new Promise((resolve) => {
        service.once('exit', resolve);
        service.kill('SIGKILL');
      });
    }
  }
}

async function openBrowser(): Promise<Browser> {
  const own = process.env.KALVORA_BROWSER;
  return chromium.launch({
    executablePath: own ?? (await packagedChromium.executablePath()),
    args: [
      ...(own ? [] : packagedChromium.args.filter((arg) => !arg.startsWith('--disable-web-security'))),
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
    headless: true,
  });
}

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.ttf': 'font/ttf',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
};

/** Every address that is no file is one of the app's own links. */
async function serveSite(): Promise<Server> {
  const server = createServer((request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://site').pathname));
    const file = extname(path) && existsSync(join(siteFolder, path)) ? path : 'index.html';
    response.setHeader('Content-Type', types[extname(file)] ?? 'application/octet-stream');
    createReadStream(join(siteFolder, file)).pipe(response);
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(sitePort, '127.0.0.1', resolve);
  });
  return server;
}
