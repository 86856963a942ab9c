import type { StoredMap } from '../Documents';
import type { Changes } from '../shared/protocol';

type ArrivedDocument = Changes['documents'][number];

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
  /**
   * Documents of an update that has broken off, by path. They count once the next update is complete, which brings only
   * those again that have changed since.
   */
  private readonly early = new Map<string, ArrivedDocument>();

  /** Undefined until the server has responded. */
  get(path: string): { readonly data?: StoredMap } | undefined {
    const known = this.documents.get(path);
    return known?.version === undefined ? undefined : known;
  }

  /** The version that the server needn't send again. */
  versionOf(path: string): number | undefined {
    return this.early.get(path)?.[1] ?? this.documents.get(path)?.version;
  }

  takeEarly(documents: readonly ArrivedDocument[]): void {
    for (const document of documents) this.early.set(document[0], document);
  }

  get earlyDocuments(): ArrivedDocument[] {
    return [...this.early.values()];
  }

  take([path, version, data]: ArrivedDocument): void {
    this.early.delete(path);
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
