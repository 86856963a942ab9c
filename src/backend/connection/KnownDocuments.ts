import type { StoredMap } from '../Documents';
import type { Changes } from '../shared/protocol';

interface Known {
  /** 0 for a missing document; undefined until the server has responded. */
  readonly version?: number;
  readonly data?: StoredMap;
  /** Number of watches that use it. */
  readonly holders: number;
}

/** What the server has said last about each watched document. */
export class KnownDocuments {
  private readonly documents = new Map<string, Known>();

  /** Undefined until the server has responded. */
  get(path: string): { readonly data?: StoredMap } | undefined {
    const known = this.documents.get(path);
    return known?.version === undefined ? undefined : known;
  }

  versionOf(path: string): number | undefined {
    return this.documents.get(path)?.version;
  }

  take([path, version, data]: Changes['documents'][number]): void {
    const known = this.documents.get(path);
    if (known) this.documents.set(path, { ...known, version, data: data ?? undefined });
  }

  hold(path: string): void {
    const known = this.documents.get(path) ?? { holders: 0 };
    this.documents.set(path, { ...known, holders: known.holders + 1 });
  }

  letGo(path: string): void {
    const known = this.documents.get(path);
    if (known && known.holders > 1) this.documents.set(path, { ...known, holders: known.holders - 1 });
    else this.documents.delete(path);
  }
}
