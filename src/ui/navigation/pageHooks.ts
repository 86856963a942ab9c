import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { map } from 'rxjs';
import { useStream } from '../../state/useBloc';
import { appNavigator, type BackHandler } from './Navigator';

export const PageKey = createContext<number | undefined>(undefined);

interface Closable {
  close(): void;
}

/** Builds a page's state holder with the page and closes it with the page. */
export function useHolder<Holder extends Closable>(create: () => Holder): Holder {
  const [holder] = useState(create);
  useEffect(() => () => holder.close(), [holder]);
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
