import type { Files } from '../../backend/Backend';
import { isNetworkFailure } from '../../backend/BackendError';
import type { StorageService } from '../../registry/contracts/StorageService';
import { second } from '../../state/durations';
import { delayMilliseconds } from '../../state/waits';

const maxPause = 8 * second;
const pngMeta = { contentType: 'image/png', cacheControl: 'private, max-age=604800' };

export class FileStorage implements StorageService {
  private readonly addresses = new Map<string, string>();
  /** The last upload to each path. */
  private readonly newest = new Map<string, symbol>();
  /** Uploads that are on their way. */
  private readonly sending = new Map<string, Promise<void>>();

  constructor(private readonly files: Files) {}

  async uploadPng(
    path: string,
    png: Uint8Array,
    patience = 0,
    isReplaced = async () => false,
  ): Promise<boolean> {
    const upload = Symbol(path);
    this.newest.set(path, upload);
    const end = performance.now() + patience;
    // A newer file replaces this one, which then mustn't be stored any more.
    const isNewest = () => this.newest.get(path) === upload;
    for (let pause = second; isNewest(); pause = Math.min(2 * pause, maxPause)) {
      try {
        // Of two files on their way at once, the older one could arrive last and stay.
        await this.sending.get(path);
        if ((await isReplaced()) || !isNewest()) return true;
        await this.send(path, png);
        this.forgetUrl(path);
        return true;
      } catch (error) {
        if (!isNetworkFailure(error) || performance.now() >= end) {
          console.error(`${path} could not be stored`, error);
          return false;
        }
      }
      await delayMilliseconds(pause);
    }
    return true;
  }

  async downloadUrlCached(path: string): Promise<string> {
    const known = this.addresses.get(path);
    if (known) return known;
    const address = await this.files.downloadUrl(path);
    this.addresses.set(path, address);
    return address;
  }

  forgetUrl(path: string): void {
    this.addresses.delete(path);
  }

  private async send(path: string, png: Uint8Array): Promise<void> {
    const sent = this.files.upload(path, png, pngMeta);
    const end = () => void this.sending.delete(path);
    this.sending.set(path, sent.then(end, end));
    await sent;
  }
}
