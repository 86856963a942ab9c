import { useMemo } from 'react';
import { BehaviorSubject, distinctUntilChanged, map } from 'rxjs';
import { useStream } from '../../state/useBloc';

/** Pending requests by name. */
const pending = new BehaviorSubject<ReadonlyMap<string, Promise<unknown>>>(new Map());

/** Sends a request, unless one of this name is pending already: then returns that one's result. */
export function requestOnce<Answer>(what: string, ask: () => Promise<Answer>): Promise<Answer> {
  const known = pending.value.get(what);
  if (known) return known as Promise<Answer>;
  const answer = ask().finally(() =>
    pending.next(new Map([...pending.value].filter(([other]) => other !== what))),
  );
  pending.next(new Map(pending.value).set(what, answer));
  return answer;
}

/** True while a request of this name is pending. Its button should be disabled meanwhile, on every page. */
export function useIsPending(what: string): boolean {
  const changes = useMemo(
    () =>
      pending.pipe(
        map((all) => all.has(what)),
        distinctUntilChanged(),
      ),
    [what],
  );
  return useStream(changes, pending.value.has(what));
}
