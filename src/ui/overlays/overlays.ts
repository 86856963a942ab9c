import { createContext, type ReactNode } from 'react';
import { BehaviorSubject, map } from 'rxjs';
import { appNavigator } from '../navigation/Navigator';

/** A popup, sheet or layer over the pages, which can be closed from anywhere. */
export interface Overlay<Result = unknown> {
  readonly open: boolean;
  /** Resolves at once when it closes, to undefined if the player has dismissed it. */
  readonly closed: Promise<Result | undefined>;
  close(result?: Result): void;
}

export interface OverlayOptions {
  /**
   * `page`: belongs to the top page. It is covered together with that page, and closes with it.
   * `app`: lies above all pages.
   */
  readonly over?: 'page' | 'app';
  readonly transition?: 'fade' | 'sheet' | 'none';
  readonly barrier?: string;
  /** True if a tap beside the content closes it. */
  readonly dismissible?: boolean;
  /** Effect of the back action: closes it, does nothing, or goes to what lies below as if it weren't there. */
  readonly back?: 'close' | 'stay' | 'pass';
  /** Key of the page that it belongs to, if that isn't the top page. */
  readonly page?: number | undefined;
}

export interface OverlayEntry extends Required<Omit<OverlayOptions, 'page'>> {
  readonly key: number;
  /** Key of its page; undefined if it lies above all pages. */
  readonly page: number | undefined;
  readonly content: ReactNode;
  readonly overlay: Overlay;
  readonly leaving: boolean;
}

const leaveTime = 200;
const entries = new BehaviorSubject<readonly OverlayEntry[]>([]);
let nextKey = 1;

export const overlayEntries = entries.asObservable();
/** True while a popup or sheet lies over the pages. Banners, which let the back action pass, don't count. */
export const pagesAreCovered = overlayEntries.pipe(
  map((all) => all.some(({ back, leaving }) => back !== 'pass' && !leaving)),
);
export const currentOverlays = () => entries.value;

/** The overlay that a component is part of. */
export const CurrentOverlay = createContext<Overlay | undefined>(undefined);

export function openOverlay<Result = unknown>(
  content: ReactNode | ((overlay: Overlay<Result>) => ReactNode),
  options: OverlayOptions = {},
): Overlay<Result> {
  const key = nextKey++;
  const page = options.over === 'app' ? undefined : (options.page ?? appNavigator.top?.key);
  let open = true;
  let settle: (result?: Result) => void;
  const closed = new Promise<Result | undefined>((resolve) => {
    settle = resolve;
  });
  const back = options.back ?? 'close';

  const close = (result?: Result) => {
    if (!open) return;
    open = false;
    releaseBack?.();
    pages.unsubscribe();
    settle(result);
    entries.next(entries.value.map((entry) => (entry.key === key ? { ...entry, leaving: true } : entry)));
    setTimeout(() => entries.next(entries.value.filter((entry) => entry.key !== key)), leaveTime);
  };
  const releaseBack =
    back === 'pass'
      ? undefined
      : appNavigator.onBack(() => {
          if (back === 'close') close();
          return true;
        }, page);
  const pages = appNavigator.stack.subscribe((stack) => {
    if (page !== undefined && !stack.some((entry) => entry.key === page)) queueMicrotask(close);
  });
  const overlay: Overlay<Result> = {
    closed,
    close,
    get open() {
      return open;
    },
  };
  entries.next([
    ...entries.value,
    {
      over: 'page',
      transition: 'fade',
      barrier: 'transparent',
      dismissible: false,
      ...options,
      back,
      key,
      page,
      content: typeof content === 'function' ? content(overlay) : content,
      overlay: overlay as Overlay,
      leaving: false,
    },
  ]);
  return overlay;
}

/**
 * Closes the newest visible popup or sheet. Returns false if there is none, so that the page can handle the action.
 */
export function closeTopPopup(): boolean {
  const top = entries.value.findLast(
    ({ overlay, page, back }) =>
      overlay.open && back !== 'pass' && (page === undefined || page === appNavigator.top?.key),
  );
  if (!top) return false;
  if (top.back === 'close') top.overlay.close();
  return true;
}

/**
 * Returns whether another page or a popup lies over this page, or over this popup or sheet of it, or that one is closed.
 * True at once, even while that is still being built. A banner may go by itself just when it was tapped, and still counts.
 */
export function isCovered(page: number | undefined, own: Overlay | undefined): boolean {
  if (page !== undefined && page !== appNavigator.top?.key) return true;
  const all = entries.value;
  const place = all.findIndex(({ overlay }) => overlay === own);
  if (own?.open === false && all[place]?.back !== 'pass') return true;
  return all.some(
    (entry, at) =>
      entry.overlay.open &&
      entry.back !== 'pass' &&
      (entry.page === page ? at > place : entry.page === undefined),
  );
}

/** Closes all that the player could close on this page. */
export function closePopups(page: number | undefined): void {
  for (const open of entries.value) {
    if (open.page === page && open.back === 'close') open.overlay.close();
  }
}
