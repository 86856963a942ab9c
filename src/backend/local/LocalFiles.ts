import type { Files } from '../Backend';
import { BackendError } from '../BackendError';
import type { ServerConnection } from '../connection/ServerConnection';
import { type ErrorText, fileLimit, uploadTime } from '../shared/protocol';
import type { LocalAccounts } from './LocalAccounts';

export class LocalFiles implements Files {
  constructor(
    private readonly url: string,
    private readonly connection: ServerConnection,
    private readonly accounts: LocalAccounts,
  ) {}

  async upload(
    path: string,
    bytes: Uint8Array,
    { contentType, cacheControl }: { contentType: string; cacheControl?: string },
  ): Promise<void> {
    if (bytes.length > fileLimit) throw new BackendError('resource-exhausted', 'The file is too large');
    const query = new URLSearchParams({ path, ...(cacheControl && { cache: cacheControl }) });
    let response: Response;
    try {
      response = await fetch(`${this.url}/files?${query}`, {
        method: 'PUT',
        headers: { 'content-type': contentType, authorization: `Bearer ${this.accounts.secret}` },
        body: bytes as Uint8Array<ArrayBuffer>,
        // Aborting is safe: incomplete files are never stored, and a later upload replaces a complete one.
        signal: AbortSignal.timeout(uploadTime(bytes.length)),
      });
    } catch {
      throw new BackendError('unavailable', 'The file could not be sent');
    }
    if (response.ok) return;
    const error = (await response.json().catch(() => undefined)) as ErrorText | undefined;
    throw new BackendError(error?.code ?? 'unavailable', error?.message ?? 'The file was not accepted');
  }

  async downloadUrl(path: string): Promise<string> {
    const address = await this.connection.request('fileAddress', { path }, { timeout: 10_000 });
    return `${this.url}/files/${address}`;
  }
}
