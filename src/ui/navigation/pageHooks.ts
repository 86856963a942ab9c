import { createContext, useContext, useEffect, useEffectEvent, useState } from 'react';
import { map } from 'rxjs';
import { watchLifecycle } from '../../device/Lifecycle';
import { useStream } from '../../state/useBloc';
import { appNavigator, type BackHandler } from './Navigator';

export const PageKey = createContext<number | undefined>(undefined);
/** True once another page has slid over this one. */
export const IsCovered = createContext(false);
/** Another object for each attempt to show a page. */
export const PageAttempt = createContext<object>({});

interface Closable {
  close(): void;
}

interface StateHolder extends Closable {
  /**
   * Called once, when the page is there. What others notice belongs here and not into the constructor: React may make a
   * page's state holders several times until it shows them.
   */
  begin?(): void;
}

/** State holders of renders that React hasn't committed yet, by page. */
const drafts = new Map<number | undefined, Set<Closable>>();

/** Closes the state holders of renders that React has discarded. */
function closeDrafts(page: number | undefined): void {
  const holders = drafts.get(page) ?? [];
  drafts.delete(page);
  for (const holder of holders) holder.close();
}

// A page may close before it was ever on the screen.
appNavigator.stack.subscribe((pages) => {
  const open = new Set(pages.map(({ key }) => key));
  for (const page of drafts.keys()) if (page !== undefined && !open.has(page)) closeDrafts(page);
});

/** Creates a state holder with the page and closes it with the page. */
export function useHolder<Holder extends StateHolder>(create: () => Holder): Holder {
  const page = useContext(PageKey);
  const [holder] = useState(() => {
    const made = create();
    drafts.set(page, (drafts.get(page) ?? new Set()).add(made));
    return made;
  });
  useEffect(() => {
    drafts.get(page)?.delete(holder);
    // Runs after the effects of the page's other holders have taken theirs out of the drafts.
    queueMicrotask(() => closeDrafts(page));
    holder.begin?.();
    return () => holder.close();
  }, [holder, page]);
  return holder;
}

/** Handles the back action while this page is on top. Return true to stay on the page. */
export function useBackHandler(handle: BackHandler): void {
  const key = useContext(PageKey);
  const handleLatest = useEffectEvent(handle);
  useEffect(() => appNavigator.onBack(handleLatest, key), [key]);
}

/** Returns true while no other page lies above this one. */
export function useOnTop(): boolean {
  const key = useContext(PageKey);
  const [onTop] = useState(() => appNavigator.stack.pipe(map((stack) => stack.at(-1)?.key === key)));
  return useStream(onTop, true);
}

/** Returns true while the player sees this page: no other page lies above it, and the app isn't in the background. */
export function useInSight(): boolean {
  const isOnTop = useOnTop();
  const [isAway, setAway] = useState(() => document.hidden);
  useEffect(() => {
    // The player may have left since the page was first rendered.
    setAway(document.hidden);
    return watchLifecycle((state) => setAway(state === 'paused'));
  }, []);
  return isOnTop && !isAway;
}
