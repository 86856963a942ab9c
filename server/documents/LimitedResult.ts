import { BackendError } from '../../src/backend/BackendError';
import type { Query, StoredMap, StoredValue } from '../../src/backend/Documents';
import { compareSortKeys, type Found, type SortKey, sortKeyOf } from '../../src/backend/shared/queries';
import { isStoredMap, toText } from '../../src/backend/shared/values';

/** Characters of a value by which documents are sorted. The game sorts by times and short texts. */
const maxValue = 1500;

function isLong(value: StoredValue): boolean {
  if (typeof value === 'string') return value.length > maxValue;
  return (Array.isArray(value) || isStoredMap(value)) && toText(value).length > maxValue;
}

interface Member {
  readonly id: string;
  readonly place: SortKey;
}

/**
 * The result of a query with a limit, updated with each change. Always holds the first documents of the whole result.
 * The store is asked only for those that follow after some have left.
 */
export class LimitedResult {
  /** In the query's order. */
  private readonly members: Member[] = [];
  private readonly places = new Map<string, SortKey>();
  /** For each id that has come or gone since the last `takeNews`, whether it was a member before. */
  private touched = new Map<string, boolean>();
  /** There may be further documents after the last member, although the limit isn't reached. */
  private hasGap = false;

  constructor(
    private readonly query: Query,
    private readonly limit: number,
    found: readonly Found[],
  ) {
    this.fill(found);
    this.touched.clear();
  }

  has(id: string): boolean {
    return this.places.has(id);
  }

  /** Returns the query for the documents that are missing at the end; undefined if there are none. */
  get missing(): Query | undefined {
    if (!this.hasGap) return undefined;
    const last = this.members.at(-1);
    return {
      ...this.query,
      ...(last && { startAfter: last.place }),
      limit: this.limit - this.members.length,
    };
  }

  /** Adds the result of the query for missing documents. */
  fill(found: readonly Found[]): void {
    for (const document of found)
      this.insert(this.members.length, document.id, sortKeyOf(this.query, document));
    this.hasGap = false;
  }

  /** Applies a change. `data` is undefined if the document doesn't match any more. */
  take(id: string, data: StoredMap | undefined): void {
    const old = this.places.get(id);
    if (old) {
      if (this.members.length === this.limit) this.hasGap = true;
      this.remove(this.positionOf(old));
    }
    if (!data) return;
    const place = sortKeyOf(this.query, { id, data });
    const position = this.positionOf(place);
    const isKnown = position < this.members.length || (!this.hasGap && this.members.length < this.limit);
    if (!isKnown) return;
    this.insert(position, id, place);
    if (this.members.length > this.limit) this.remove(this.limit);
    if (this.members.length === this.limit) this.hasGap = false;
  }

  /** Returns the ids that have come and gone since the last call. */
  takeNews(): { readonly added: string[]; readonly removed: string[] } {
    const touched = [...this.touched];
    this.touched = new Map();
    const pick = (was: boolean) =>
      touched.flatMap(([id, wasMember]) => (wasMember === was && this.has(id) !== was ? [id] : []));
    return { added: pick(false), removed: pick(true) };
  }

  private insert(position: number, id: string, place: SortKey): void {
    // The place of each document stays in memory.
    if (place.some(isLong)) throw new BackendError('resource-exhausted', 'The order is too long');
    this.members.splice(position, 0, { id, place });
    this.places.set(id, place);
    if (!this.touched.has(id)) this.touched.set(id, false);
  }

  private remove(position: number): void {
    const [member] = this.members.splice(position, 1);
    if (!member) return;
    this.places.delete(member.id);
    if (!this.touched.has(member.id)) this.touched.set(member.id, true);
  }

  /** Returns how many members come before this place. */
  private positionOf(place: SortKey): number {
    let [start, end] = [0, this.members.length];
    while (start < end) {
      const middle = (start + end) >>> 1;
      if (compareSortKeys(this.query, this.members[middle]!.place, place) < 0) start = middle + 1;
      else end = middle;
    }
    return start;
  }
}
