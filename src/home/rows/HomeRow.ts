import type { ReactElement } from 'react';
import type { Observable } from 'rxjs';

/** One row in home's lists of games and groups. */
export interface HomeRow {
  readonly key: string;
  /** Whom it waits for, or that the player has put it aside. */
  readonly list: 'yours' | 'theirs' | 'archived';
  /** Above the others: news first of all, then films. */
  readonly rank?: 'news' | 'film';
  /** Milliseconds; of the same rank the newest comes first. */
  readonly time?: number;
  /** Something here waits for the player. */
  readonly isWaiting?: boolean;
  /** Has just been put aside: the others close up. */
  readonly isLeaving?: boolean;
  /** A line between the rows, less high than they are. */
  readonly isTitle?: true;
  /** The same element as long as nothing has changed: scrolling then costs it nothing. */
  readonly view: ReactElement;
}

/** Follows one kind of thing that home lists beside the games of two. */
export type RowSource = () => Observable<readonly HomeRow[]>;
