import { createContext, type ReactNode } from 'react';
import { BehaviorSubject, map } from 'rxjs';
import { appNavigator } from '../navigation/Navigator';

/** Something that lies over the pages and can be closed from anywhere. */
export interface Overlay<Result = unknown> {
  readonly open: boolean;
  /** Resolves the moment it closes; undefined when it was dismissed. */
  readonly closed: Promise<Result | undefined>;
  close(result?: Result): void;
}

export interface OverlayOptions {
  /**
   * `page`: belongs to the page on top, which may be covered by another one and takes it along when it closes.
   * `app`: lies above every page.
   */
  readonly over?: 'page' | 'app';
  readonly transition?: 'fade' | 'sheet' | 'none';
  readonly barrier?: string;
  /** A tap beside the content closes it. */
  readonly dismissible?: boolean;
  /** What the back action does: close it, do nothing, or pass it by as if it weren't there. */
  readonly back?: 'close' | 'stay' | 'pass';
}

export interface OverlayEntry extends Required<OverlayOptions> {
  readonly key: number;
  /** The page that it belongs to; undefined above all pages. */
  readonly page: number | undefined;
  readonly content: ReactNode;
  readonly overlay: Overlay;
  readonly leaving: boolean;
}

const leaveTime = 200;
const entries = new BehaviorSubject<readonly OverlayEntry[]>([]);
let nextKey = 1;

export const overlayEntries = entries.asObservable();
/** Whether something lies over the pages. Banners pass by and cover nothing. */
export const pagesAreCovered = overlayEntries.pipe(
  map((all) => all.some(({ back, leaving }) => back !== 'pass' && !leaving)),
);
export const currentOverlays = () => entries.value;

/** The overlay that a view stands in. */
export const CurrentOverlay = createContext<Overlay | undefined>(undefined);

export function openOverlay<Result = unknown>(
  content: ReactNode | ((overlay: Overlay<Result>) => ReactNode),
  options: OverlayOptions = {},
): Overlay<Result> {
  const key = nextKey++;
  const page = options.over === 'app' ? undefined : appNavigator.top?.key;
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

/** Closes the newest popup or sheet in sight. False when there is none, so that the page may act. */
export function closeTopPopup(): boolean {
  const top = entries.value.findLast(
    ({ overlay, page, back }) =>
      overlay.open && back !== 'pass' && (page === undefined || page === appNavigator.top?.key),
  );
  if (!top) return false;
  if (top.back === 'close') top.overlay.close();
  return true;
}
