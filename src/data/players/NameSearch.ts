import {
  catchError,
  concat,
  debounceTime,
  defer,
  map,
  type Observable,
  of,
  ReplaySubject,
  Subject,
  switchMap,
} from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PlayerSearchResult, PlayerSearchStatus } from '../../registry/contracts/PlayerSearch';

export interface NameSearchOptions {
  readonly find: (text: string) => Promise<readonly PlayerRecord[]>;
  /** Returns why a text can't be searched; undefined if it can. */
  readonly validate: (text: string) => string | undefined;
  /** The status after a failed search. */
  readonly failed: PlayerSearchStatus;
}

/** Searches half a second after the last keystroke, and only for the latest text. */
export class NameSearch {
  private readonly texts = new Subject<string | undefined>();
  private readonly latest = new ReplaySubject<PlayerSearchResult>(1);
  private readonly subscription;

  readonly results: Observable<PlayerSearchResult> = this.latest.asObservable();

  constructor(options: NameSearchOptions) {
    this.subscription = this.texts
      .pipe(
        debounceTime(500),
        switchMap((text) => resultsFor(text, options)),
      )
      .subscribe(this.latest);
  }

  search(text: string | undefined): void {
    this.texts.next(text);
  }

  close(): void {
    this.subscription.unsubscribe();
    this.latest.complete();
  }
}

function resultsFor(
  query: string | undefined,
  { find, validate, failed }: NameSearchOptions,
): Observable<PlayerSearchResult> {
  const nothing = { query: query ?? '', message: '', players: [] };
  if (query === undefined) return of({ ...nothing, status: 'none' });
  const message = validate(query);
  if (message !== undefined) return of({ ...nothing, status: 'invalidSearchTerm', message });
  const found = defer(() => find(query)).pipe(
    map(
      (players): PlayerSearchResult => ({
        ...nothing,
        status: players.length > 0 ? 'playerExists' : 'playerDoesNotExists',
        players,
      }),
    ),
    catchError((error): Observable<PlayerSearchResult> => {
      console.error('The search failed', error);
      return of({ ...nothing, status: failed });
    }),
  );
  return concat(of<PlayerSearchResult>({ ...nothing, status: 'searching' }), found);
}
