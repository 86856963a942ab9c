import { useEffect, useMemo } from 'react';
import {
  catchError,
  debounceTime,
  defer,
  map,
  type Observable,
  of,
  Subject,
  startWith,
  switchMap,
} from 'rxjs';
import { groupNameLengths } from '../../data/groups/groupLimits';
import type { Group } from '../../records/groups/Group';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

export interface GroupSearch {
  readonly status: 'none' | 'searching' | 'exists' | 'doesNotExists' | 'invalidSearchTerm';
  readonly groups: readonly Group[];
}

const nothing = (status: GroupSearch['status']): GroupSearch => ({ status, groups: [] });

/** Returns what is wrong with the text, or undefined if it is valid. */
function validateGroupSearchTerm(term: string): string | undefined {
  if (term === '') return '';
  if (!/^[\p{L}\p{N}]/u.test(term)) return 'username cannot start with special characters';
  return term.length > groupNameLengths.max ? "username can't be more than 28 characters" : undefined;
}

function search(term: string): Observable<GroupSearch> {
  if (validateGroupSearchTerm(term) !== undefined) return of(nothing('invalidSearchTerm'));
  return defer(() => service(GroupFinder).searchGroups(term)).pipe(
    map((groups): GroupSearch => ({ status: groups.length > 0 ? 'exists' : 'doesNotExists', groups })),
    catchError((error) => {
      console.error('The search failed', error);
      return of(nothing('doesNotExists'));
    }),
    startWith(nothing('searching')),
  );
}

/** Searches half a second after the last letter. Returns only results for the latest text. */
export function useGroupSearch(text: string): GroupSearch {
  const texts = useMemo(() => new Subject<string>(), []);
  const results = useMemo(() => texts.pipe(debounceTime(500), switchMap(search)), [texts]);
  const found = useStream(results, nothing('none'));
  // Phone keyboards add spaces around words that they suggest.
  useEffect(() => texts.next(text.trim()), [texts, text]);
  return found;
}
