import type { Files } from '../../backend/Backend';
import type { StorageService } from '../../registry/contracts/StorageService';

const pngMeta = { contentType: 'image/png', cacheControl: 'private, max-age=604800' };

export class FileStorage implements StorageService {
  private readonly addresses = new Map<string, string>();

  constructor(private readonly files: Files) {}

  async uploadPng(path: string, png: Uint8Array): Promise<boolean> {
    try {
      await this.files.upload(path, png, pngMeta);
    } catch (error) {
      console.error(`${path} could not be stored`, error);
      return false;
    }
    this.forgetUrl(path);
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
}
