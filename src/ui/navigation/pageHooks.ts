import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { map } from 'rxjs';
import { useStream } from '../../state/useBloc';
import { appNavigator, type BackHandler } from './Navigator';

export const PageKey = createContext<number | undefined>(undefined);

interface Closable {
  close(): void;
}

/** Holders of renders that are not on the screen yet, by page. */
const drafts = new Map<number | undefined, Set<Closable>>();

/** React may throw a render away and begin anew: what was made for it is closed once the page stands. */
function closeDrafts(page: number | undefined): void {
  for (const [key, holders] of drafts) {
    const isOpen = key === undefined || appNavigator.stack.value.some((entry) => entry.key === key);
    if (key !== page && isOpen) continue;
    drafts.delete(key);
    for (const holder of holders) holder.close();
  }
}

/** Builds a page's state holder with the page and closes it with the page. */
export function useHolder<Holder extends Closable>(create: () => Holder): Holder {
  const page = useContext(PageKey);
  const [holder] = useState(() => {
    const made = create();
    drafts.set(page, (drafts.get(page) ?? new Set()).add(made));
    return made;
  });
  useEffect(() => {
    drafts.get(page)?.delete(holder);
    // After the page's other holders have said the same.
    queueMicrotask(() => closeDrafts(page));
    return () => holder.close();
  }, [holder, page]);
  return holder;
}

/** Deals with the back action while this page is on top. Answer true to stay. */
export function useBackHandler(handle: BackHandler): void {
  const key = useContext(PageKey);
  const latest = useRef(handle);
  latest.current = handle;
  useEffect(() => appNavigator.onBack(() => latest.current(), key), [key]);
}

/** True while no other page lies above this one. */
export function useOnTop(): boolean {
  const key = useContext(PageKey);
  const [onTop] = useState(() => appNavigator.stack.pipe(map((stack) => stack.at(-1)?.key === key)));
  return useStream(onTop, true);
}
