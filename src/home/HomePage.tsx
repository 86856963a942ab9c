import { useDeferredValue, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { service } from '../registry/services';
import type { HomeTab } from '../services/home/homeNavigation';
import type { Release } from '../state/Disposer';
import { useBloc } from '../state/useBloc';
import { inFrameAfter } from '../state/waits';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { smoothScroll } from '../ui/motion/prefersReducedMotion';
import type { PageProps } from '../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../ui/navigation/pageHooks';
import { GamesTab } from './GamesTab';
import { HomeBloc } from './HomeBloc';
import styles from './HomePage.module.css';
import { HomeTabBar, tabNames } from './HomeTabBar';
import { waitingIn } from './homeLists';
import { showExitGameDialog } from './showExitGameDialog';
import { tabPages } from './tabPages';

/** Milliseconds without a scroll event after which the pages are at rest. */
const restTime = 300;

/** Returns which page is in sight, with a fraction between two. Undefined while home takes no space. */
function placeOf(pager: HTMLElement | null): number | undefined {
  // Rounded, since pages are seldom a whole number of pixels wide.
  return pager?.scrollWidth
    ? Math.round((100 * tabNames.length * pager.scrollLeft) / pager.scrollWidth) / 100
    : undefined;
}

/** Home's five pages, which can be swiped, and the tab bar. */
export default function HomePage({ args: [firstTab, returning] }: PageProps<'/home'>) {
  const bloc = useHolder(() => new HomeBloc(returning));
  const waiting = useBloc(bloc, ({ data }) => (data ? waitingIn(data.rows) : 0));
  const pager = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState<HomeTab>(firstTab);
  const [visited, setVisited] = useState<ReadonlySet<HomeTab>>(() => new Set([firstTab]));
  // The tab itself responds to the tap at once; its page follows in short pieces.
  const open = useDeferredValue(selected);
  const built = useDeferredValue(visited);
  const exitDialog = useRef(false);
  /** The tapped tab until its page is there. Those that scroll past are neither selected nor built. */
  const turningTo = useRef<HomeTab>(undefined);
  const waitForRest = useRef<Release>(undefined);

  const visit = (tab: HomeTab) => setVisited((tabs) => (tabs.has(tab) ? tabs : new Set([...tabs, tab])));
  const askToExit = async (back?: 'stay') => {
    if (exitDialog.current) return;
    exitDialog.current = true;
    await showExitGameDialog(back);
    exitDialog.current = false;
  };
  // In some browsers this gesture also means Back, which must not close the question.
  const onPull = () => void askToExit('stay');
  useBackHandler(() => {
    void askToExit();
    return true;
  });

  const turnTo = (tab: HomeTab, behavior: ScrollBehavior) => {
    const frame = pager.current;
    frame?.scrollTo({ left: tab * frame.clientWidth, behavior });
  };
  const stay = useEffectEvent(() => turnTo(selected, 'instant'));
  // Observers are also called at the start. In a window of another size, Firefox sometimes scrolls to another page.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(stay);
    observer.observe(pager.current!);
    return () => observer.disconnect();
  }, []);

  const select = (tab: HomeTab) => {
    visit(tab);
    // Like any page that opens.
    if (tab !== selected) service(InAppNotificationService).dismissBanner();
    setSelected(tab);
    waitForRest.current?.();
    turningTo.current = placeOf(pager.current) === tab ? undefined : tab;
    turnTo(tab, smoothScroll());
  };
  const followPages = () => {
    const place = placeOf(pager.current);
    if (place === undefined) return;
    waitForRest.current?.();
    const tapped = turningTo.current;
    if (tapped !== undefined && tapped !== place) {
      waitForRest.current = inFrameAfter(restTime, () => {
        turningTo.current = undefined;
        // A finger that was moving them when the tab answered can leave them between two pages. Who has swiped since then is
        // on another one.
        if (Number.isInteger(place)) followPages();
        else turnTo(tapped, 'instant');
      });
      return;
    }
    turningTo.current = undefined;
    setSelected(Math.round(place) as HomeTab);
    for (const tab of [Math.floor(place), Math.ceil(place)]) visit(tab as HomeTab);
  };

  // Memoized, so that a change of tabs doesn't render the games.
  const pages = useMemo(() => [<GamesTab key="games" bloc={bloc} />, ...tabPages], [bloc]);
  return (
    <ScreenBackground className={styles.home}>
      <div ref={pager} className={styles.pager} onScroll={followPages} {...usePullBeyondStart(pager, onPull)}>
        {pages.map((page, tab) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the place is the tab
          <section key={tab} className={styles.page} aria-label={tabNames[tab]} inert={tab !== open}>
            {built.has(tab as HomeTab) && page}
          </section>
        ))}
      </div>
      <HomeTabBar selected={selected} onSelect={select} waiting={waiting} />
    </ScreenBackground>
  );
}

const pullLength = 90;

/** Calls `onPull` when the first page is pulled to the right, once per touch. */
function usePullBeyondStart(pager: React.RefObject<HTMLElement | null>, onPull: () => void) {
  const start = useRef<{ x: number; y: number } | undefined>(undefined);
  return {
    onTouchStart: ({ touches, target }: React.TouchEvent) => {
      const [touch, pages] = [touches[0], pager.current];
      const isAtStart = touch && pages?.scrollLeft === 0 && !scrollsSideways(target as Element, pages);
      start.current = isAtStart ? { x: touch.clientX, y: touch.clientY } : undefined;
    },
    onTouchMove: ({ touches }: React.TouchEvent) => {
      const [from, touch] = [start.current, touches[0]];
      if (!from || !touch || pager.current?.scrollLeft !== 0) return;
      const [x, y] = [touch.clientX - from.x, Math.abs(touch.clientY - from.y)];
      if (x < pullLength || y > x / 2) return;
      start.current = undefined;
      onPull();
    },
  };
}

/** True if the touched element scrolls sideways itself, such as the cards, the players or a row. */
function scrollsSideways(place: Element | null, page: Element): boolean {
  if (!place || place === page) return false;
  return getComputedStyle(place).overflowX === 'auto' || scrollsSideways(place.parentElement, page);
}
