import { useMemo } from 'react';
import { BehaviorSubject, distinctUntilChanged, map } from 'rxjs';
import { useStream } from '../../state/useBloc';

/** What players have asked for and nobody knows yet: its answer is still out. */
const out = new BehaviorSubject<ReadonlyMap<string, Promise<unknown>>>(new Map());

/** Asks for something, unless the same is out already: then that one's answer is the answer. */
export function askOnce<Answer>(what: string, ask: () => Promise<Answer>): Promise<Answer> {
  const known = out.value.get(what);
  if (known) return known as Promise<Answer>;
  const answer = ask().finally(() => out.next(new Map([...out.value].filter(([other]) => other !== what))));
  out.next(new Map(out.value).set(what, answer));
  return answer;
}

/** Whether it is out; so long its button stays off, on whichever page it stands. */
export function useIsOut(what: string): boolean {
  const changes = useMemo(
    () =>
      out.pipe(
        map((all) => all.has(what)),
        distinctUntilChanged(),
      ),
    [what],
  );
  return useStream(changes, out.value.has(what));
}
