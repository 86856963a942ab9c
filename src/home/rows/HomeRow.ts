import type { ReactElement } from 'react';
import type { Observable } from 'rxjs';

/** A row in home's lists of games and groups. */
export interface HomeRow {
  readonly key: string;
  /** Whose turn it is, or 'archived'. */
  readonly list: 'yours' | 'theirs' | 'archived';
  /** Rows with a rank come first: 'news', then 'film'. */
  readonly rank?: 'news' | 'film';
  /** Milliseconds. Within a rank the newest row comes first. */
  readonly time?: number;
  /** True if the player can do something here. */
  readonly isWaiting?: boolean;
  /** True for a row that was just archived and animates out. */
  readonly isLeaving?: boolean;
  /** True for a title between the rows, which is less high. */
  readonly isTitle?: true;
  /** Must stay the same element until something changes, so that scrolling doesn't render it again. */
  readonly view: ReactElement;
}

/** Returns the key of an item's row in the archive. In the lists of turns its row has the key `id`. */
export const archivedKey = (id: string): string => `archived ${id}`;

/** Returns a stream of one kind of rows that home lists beside the games of two. */
export type RowSource = () => Observable<readonly HomeRow[]>;
