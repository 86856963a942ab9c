import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { setTimeout as delay } from 'node:timers/promises';
import sharp from 'sharp';

type Point = readonly [x: number, y: number];

const driverProgram = '/usr/bin/WPEWebDriver';
export const hasWebKit = existsSync(driverProgram) && existsSync('/usr/bin/cog');

/** Returns the middle of the element with this name, unless something covers it. Runs on the page. */
const findPlace = `
  const name = new RegExp(arguments[0]);
  for (const place of document.querySelectorAll('button, [aria-label]')) {
    if (!name.test(place.ariaLabel ?? place.innerText.trim())) continue;
    const { x, y, width, height } = place.getBoundingClientRect();
    const middle = [Math.round(x + width / 2), Math.round(y + height / 2)];
    if (place.contains(document.elementFromPoint(...middle))) return middle;
  }`;

/** Runs the game in WPE WebKit, which needs no screen and is controlled by plain WebDriver requests. */
export class WebKitPhone {
  private constructor(
    private readonly driver: ChildProcess,
    private readonly address: string,
  ) {}

  static async open(url: string): Promise<WebKitPhone> {
    const port = 20_000 + Math.floor(Math.random() * 10_000);
    const driver = spawn(driverProgram, [`--port=${port}`], { stdio: 'ignore', detached: true });
    const start = new WebKitPhone(driver, `http://127.0.0.1:${port}`);
    try {
      while (!(await start.call('/status').catch(() => undefined))) await delay(50);
      const browser = { binary: '/usr/bin/cog', args: ['--automation', '--platform=headless'] };
      const { sessionId } = await start.call<{ sessionId: string }>('/session', {
        capabilities: { alwaysMatch: { 'wpe:browserOptions': browser } },
      });
      const phone = new WebKitPhone(driver, `${start.address}/session/${sessionId}`);
      // The page that the player comes from.
      await phone.call('/url', { url: 'about:blank' });
      await phone.call('/url', { url });
      return phone;
    } catch (error) {
      start.close();
      throw error;
    }
  }

  /** Taps the element with this name as soon as it is there, doesn't move and isn't covered. */
  async tap(name: RegExp): Promise<void> {
    await this.stroke(await this.find(name));
  }

  /** Like the browser's own button or a swipe from the edge: skips what the page has added without a tap. */
  async back(): Promise<void> {
    await this.call('/back', {});
  }

  async drawOn(canvas: RegExp): Promise<void> {
    const [x, y] = await this.find(canvas);
    await this.stroke([x - 50, y - 30], [x, y + 40], [x + 50, y - 20]);
  }

  find(name: RegExp): Promise<Point> {
    let last: Point | null = null;
    return this.until(name, async () => {
      const found = await this.run<Point | null>(findPlace, name.source);
      const rests = String(found) === String(last);
      last = found;
      return rests && found;
    });
  }

  /** Tells how strongly an element's pixels differ. Text can be on a page and still not be painted. */
  async contrast(selector: string): Promise<number> {
    const picture = await this.call<string>(`${await this.element(selector)}/screenshot`);
    const { channels } = await sharp(Buffer.from(picture, 'base64')).stats();
    return Math.max(...channels.map(({ stdev }) => stdev));
  }

  /** Chooses a file in the first field for files. */
  async choose(path: string): Promise<void> {
    await this.call(`${await this.element('input[type=file]')}/value`, { text: path });
  }

  async read(text: string): Promise<void> {
    await this.until(text, () => this.run('return document.body.innerText.includes(arguments[0])', text));
  }

  close(): void {
    // Ends the whole process group: the browser doesn't always end with its driver.
    if (this.driver.pid) process.kill(-this.driver.pid, 'SIGKILL');
  }

  private async element(selector: string): Promise<string> {
    const found = await this.call<object>('/element', { using: 'css selector', value: selector });
    return `/element/${Object.values(found)[0]}`;
  }

  private async until<Found>(what: unknown, look: () => Promise<Found | false | null>): Promise<Found> {
    const end = Date.now() + 60_000;
    while (Date.now() < end) {
      const found = await look();
      if (found) return found;
      await delay(100);
    }
    throw new Error(`Waited in vain for ${what} on:\n${await this.run('return document.body.innerText')}`);
  }

  private run<Answer>(script: string, ...args: unknown[]): Promise<Answer> {
    return this.call('/execute/sync', { script, args });
  }

  private stroke(from: Point, ...to: readonly Point[]): Promise<void> {
    const move = ([x, y]: Point, duration: number) => ({ type: 'pointerMove', duration, x, y });
    const actions = [
      move(from, 0),
      { type: 'pointerDown', button: 0 },
      ...to.map((point) => move(point, 100)),
      { type: 'pointerUp', button: 0 },
    ];
    return this.call('/actions', { actions: [{ type: 'pointer', id: 'finger', actions }] });
  }

  private async call<Answer>(path: string, body?: object): Promise<Answer> {
    const response = await fetch(this.address + path, {
      method: body ? 'POST' : 'GET',
      body: body && JSON.stringify(body),
    });
    const { value } = (await response.json()) as { value: Answer };
    if (!response.ok) throw new Error(`WebKit refused ${path}: ${JSON.stringify(value)}`);
    return value;
  }
}
