import type { Query, StoredMap } from '../../src/backend/Documents';
import { compareSortKeys, type Found, type SortKey, sortKeyOf } from '../../src/backend/shared/queries';

interface Member {
  readonly id: string;
  readonly place: SortKey;
}

/**
 * The result of a query with a limit, updated with each change. The store is asked again only if a document has left
 * the result.
 */
export class LimitedResult {
  private members: readonly Member[] = [];
  /** A document left the result or became its last one, so the store must be asked which one comes next. */
  private hasGap = false;

  constructor(
    private readonly query: Query,
    private readonly limit: number,
    found: readonly Found[],
  ) {
    this.fill(found);
  }

  get ids(): ReadonlySet<string> {
    return new Set(this.members.map(({ id }) => id));
  }

  get isUncertain(): boolean {
    return this.hasGap;
  }

  fill(found: readonly Found[]): void {
    this.members = found.map((document) => ({ id: document.id, place: sortKeyOf(this.query, document) }));
    this.hasGap = false;
  }

  /** Applies a change. `data` is undefined if the document doesn't match any more. */
  take(id: string, data: StoredMap | undefined): void {
    const others = this.members.filter((member) => member.id !== id);
    const wasMember = others.length < this.members.length;
    const wasFull = this.members.length >= this.limit;
    if (!data) {
      if (wasMember && wasFull) this.hasGap = true;
      this.members = others;
      return;
    }
    const place = sortKeyOf(this.query, { id, data });
    const before = others.findLastIndex((member) => compareSortKeys(this.query, member.place, place) < 0) + 1;
    if (wasMember && wasFull && before === others.length) this.hasGap = true;
    this.members = [...others.slice(0, before), { id, place }, ...others.slice(before)].slice(0, this.limit);
  }
}
