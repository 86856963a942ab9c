import { useVirtualizer } from '@tanstack/react-virtual';
import { useDeferredValue, useEffect, useId, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { listen } from '../state/listen';
import { delayed, inNextFrame } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { TabList, tabPanel } from '../ui/frame/TabList';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { reloadGame } from '../ui/loading/reloadGame';
import { prefersReducedMotion } from '../ui/motion/prefersReducedMotion';
import { scaleToScreen } from '../ui/units';
import { GamesEmptyState } from './GamesEmptyState';
import styles from './HomeGamesList.module.css';
import { type HomeLists, waitingIn } from './homeLists';
import { archiveRows } from './rows/archiveRows';
import type { HomeRow } from './rows/HomeRow';

/** How much is rendered, step by step. */
export type Extent = 'frame' | 'in sight' | 'whole';

interface HomeGamesListProps {
  /** Undefined until the games are loaded. */
  readonly lists: HomeLists | undefined;
  /** False while rows are still loading. Until then an empty list doesn't say that it is empty. */
  readonly isComplete: boolean;
  readonly archivedGames: readonly GameModel[];
  /** True if the games can't be loaded. */
  readonly hasFailed: boolean;
  readonly extent: Extent;
}

const tabs = [
  { key: 'yours', title: 'YOUR TURNS' },
  { key: 'theirs', title: 'THEIR TURNS' },
] as const satisfies readonly { key: keyof HomeLists; title: string }[];

const emptyTexts = {
  yours: "It's your friends' turn!",
  theirs: 'Your friends are waiting for you!',
  none: "You don't have any games yet!",
} as const;

/** The player's games and groups in two tabs: own turns and the others' turns. */
export function HomeGamesList({ lists, isComplete, archivedGames, hasFailed, extent }: HomeGamesListProps) {
  const [chosen, choose] = useState<'yours' | 'theirs'>();
  const usual = lists && lists.yours.length === 0 && lists.theirs.length > 0 ? 'theirs' : 'yours';
  const tab = chosen ?? usual;
  // The tab itself responds to the tap at once; its rows are rendered with lower priority.
  const listed = useDeferredValue(chosen) ?? usual;
  const [isArchiveOpen, setArchiveOpen] = useState(false);
  const rows = useMemo(
    () =>
      lists && [
        ...lists[listed],
        ...archiveRows(lists.archived, archivedGames, isArchiveOpen, () => setArchiveOpen(!isArchiveOpen)),
      ],
    [lists, archivedGames, listed, isArchiveOpen],
  );
  const id = useId();
  return (
    <section className={styles.card}>
      <TabList id={id} tabs={tabs} selected={tab} onSelect={choose} className={styles.tabs}>
        {({ key, title }) => (
          <FitText>
            {title}
            {lists && <TabNumber rows={lists[key]} />}
          </FitText>
        )}
      </TabList>
      <div {...tabPanel(id, tab)}>
        {rows && extent === 'frame' && rows.length > 0 ? (
          // Keeps the place of the rows, which come a moment later.
          <div style={{ height: scaleToScreen(rows.reduce((sum, row) => sum + heightOf(row), 0)) }} />
        ) : rows && extent !== 'frame' && (rows.length > 0 || isComplete) ? (
          <Rows
            key={listed}
            rows={rows}
            emptyText={emptyTexts[lists && lists.yours.length + lists.theirs.length > 0 ? listed : 'none']}
            isWhole={extent === 'whole'}
          />
        ) : (
          <div className={styles.waiting}>
            {hasFailed ? (
              <SoundButton onTap={reloadGame}>Something went wrong. Tap to try again.</SoundButton>
            ) : (
              <LoadingSpinner />
            )}
          </div>
        )}
      </div>
    </section>
  );
}

/** Number of rows in a tab. If some wait for the player, only those are counted, and the number is highlighted. */
function TabNumber({ rows }: { rows: readonly HomeRow[] }) {
  const waiting = waitingIn(rows);
  const number = waiting || rows.length;
  return number > 0 && <b data-waiting={waiting > 0 || undefined}>{number}</b>;
}

/** In design pixels. A row that animates out has no height, so that the others close the gap. */
const heightOf = ({ isTitle, isLeaving }: HomeRow): number => (isLeaving ? 0 : isTitle ? 56 : 74);

/**
 * Place of the list and height of the scrolling element in design pixels. They choose the first rows; measuring would
 * lay out the page while it is still being built.
 */
const usualTop = 249;
const usualHeight = 724;
/** Rows beyond each edge of the screen that are ready before the player scrolls there. */
const rowsAhead = 6;

interface RowsProps {
  readonly rows: readonly HomeRow[];
  readonly emptyText: string;
  /** False while only the rows in sight are needed. */
  readonly isWhole: boolean;
}

function Rows({ rows, emptyText, isWhole }: RowsProps) {
  const list = useRef<HTMLUListElement>(null);
  const scroller = () => (isWhole && list.current?.closest<HTMLElement>('[data-home-scroller]')) || null;
  const [top, setTop] = useState(() => Math.round(scaleToScreen(usualTop)));
  // Measured after every render, since the elements above the list come and go. It only decides which rows are
  // rendered, so there is time until the browser lays out the page for the next frame anyway.
  useEffect(() =>
    inNextFrame(() => {
      const [box, page] = [list.current, scroller()];
      if (!box || !page) return;
      const above = box.getBoundingClientRect().top - page.getBoundingClientRect().top;
      setTop(Math.round(above + page.scrollTop));
    }),
  );
  const places = useVirtualizer({
    count: rows.length,
    getScrollElement: scroller,
    estimateSize: (index) => scaleToScreen(heightOf(rows[index]!)),
    getItemKey: (index) => rows[index]!.key,
    scrollMargin: top,
    initialRect: { width: 0, height: scaleToScreen(usualHeight) },
    overscan: isWhole ? rowsAhead : 0,
    useFlushSync: false,
  });
  // The height of the rows depends on the window's size, for example after turning a tablet.
  useEffect(() => {
    return listen(window, { resize: () => inNextFrame(() => places.measure()) });
  }, [places]);
  if (rows.length === 0) return <GamesEmptyState text={emptyText} />;
  return (
    <ul ref={list} className={styles.rows} style={{ height: places.getTotalSize() }}>
      {places.getVirtualItems().map(({ index, key, start }) => {
        const row = rows[index]!;
        return <Place key={key} row={row} top={start - top} isLast={index === rows.length - 1} />;
      })}
    </ul>
  );
}

interface PlaceProps {
  readonly row: HomeRow;
  readonly top: number;
  readonly isLast: boolean;
}

const glideTime = 400;

/** A row of the list. It glides to its new position when others come or go. */
function Place({ row: { view, isTitle, isLeaving }, top, isLast }: PlaceProps) {
  const place = useRef<HTMLLIElement>(null);
  const before = useRef(top);
  useLayoutEffect(() => {
    const way = before.current - top;
    before.current = top;
    if (way === 0 || prefersReducedMotion()) return;
    const glide = place.current!.animate([{ translate: `0 ${way}px` }, { translate: '0 0' }], {
      duration: glideTime,
      easing: 'ease-out',
    });
    // WebKit sometimes never starts an animation: the row would stay where it was, over or under another one.
    const release = delayed(glideTime + 100, () => glide.cancel());
    return () => {
      release();
      glide.cancel();
    };
  }, [top]);
  return (
    <li
      ref={place}
      className={styles.place}
      data-title={isTitle}
      data-leaving={isLeaving || undefined}
      data-last={isLast || undefined}
      style={{ top }}
    >
      {view}
    </li>
  );
}
