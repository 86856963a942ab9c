import { useVirtualizer } from '@tanstack/react-virtual';
import {
  type KeyboardEvent,
  memo,
  useDeferredValue,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { useOnChange } from '../ui/motion/useOnChange';
import { scaleToScreen } from '../ui/units';
import { ArchiveTitle } from './ArchiveTitle';
import { GameListRow } from './GameListRow';
import { GamesEmptyState } from './GamesEmptyState';
import { GroupInviteRow, GroupListRow } from './GroupListRow';
import { groupActions, showArchivedGroupSheet } from './groupRowActions';
import type { HomeBloc, HomeState } from './HomeBloc';
import styles from './HomeGamesList.module.css';
import { HomeListRowActions } from './HomeListRowActions';
import { archiveItems, type HomeItem, type HomeLists, homeLists, waitingIn } from './homeLists';
import { NewGameSearchCard } from './NewGameSearchCard';
import { RowActions } from './RowActions';
import { showArchivedItemSheet } from './showArchivedItemSheet';

interface HomeGamesListProps {
  readonly bloc: HomeBloc;
  readonly state: HomeState;
  /** What scrolls: the list renders only the rows that stand in its sight. */
  readonly scroller: HTMLElement | null;
}

const tabs = [
  { key: 'yours', title: 'YOUR TURNS' },
  { key: 'theirs', title: 'THEIR TURNS' },
] as const satisfies readonly { key: keyof HomeLists; title: string }[];

const emptyTexts = {
  yours: 'Your friends are at it!',
  theirs: 'Your friends wait for you!',
  none: "You don't have any games yet!",
} as const;

/** Whose turn it is in every game. */
export function HomeGamesList({ bloc, state, scroller }: HomeGamesListProps) {
  const [chosen, choose] = useState<keyof HomeLists>();
  const { data } = state;
  const lists = useMemo(() => data && homeLists(data), [data]);
  const tab = chosen ?? (lists && lists.yours.length === 0 && lists.theirs.length > 0 ? 'theirs' : 'yours');
  // The tab answers the tap at once; its rows are worked out between the next frames.
  const listed = useDeferredValue(tab);
  const [isArchiveOpen, setArchiveOpen] = useState(false);
  const items = useMemo(
    () => data && lists && [...lists[listed], ...archiveItems(data, isArchiveOpen)],
    [data, lists, listed, isArchiveOpen],
  );
  /** The arrow keys turn to the other tab. */
  const turn = ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => {
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
    choose(tab === 'yours' ? 'theirs' : 'yours');
    currentTarget.querySelector<HTMLElement>('[aria-selected="false"]')?.focus();
  };
  return (
    <section className={styles.card}>
      <div className={styles.tabs} role="tablist" onKeyDown={turn}>
        {tabs.map(({ key, title }) => (
          <button
            key={key}
            type="button"
            role="tab"
            aria-selected={key === tab}
            className={styles.tab}
            onClick={() => choose(key)}
          >
            {title}
            {lists && <TabNumber items={lists[key]} />}
          </button>
        ))}
      </div>
      {items ? (
        <Rows
          key={listed}
          items={items}
          emptyText={emptyTexts[lists && lists.yours.length + lists.theirs.length > 0 ? listed : 'none']}
          bloc={bloc}
          scroller={scroller}
          onArchiveTap={() => setArchiveOpen(!isArchiveOpen)}
        />
      ) : (
        <div className={styles.waiting}>
          {state.failure === undefined ? (
            <LoadingSpinner />
          ) : (
            <SoundButton onTap={() => location.reload()}>Something went wrong. Tap to try again.</SoundButton>
          )}
        </div>
      )}
    </section>
  );
}

/** What is in a tab; bright when something there waits for the player. */
function TabNumber({ items }: { items: readonly HomeItem[] }) {
  const waiting = waitingIn(items);
  const number = waiting || items.length;
  return number > 0 && <b data-waiting={waiting > 0 || undefined}>{number}</b>;
}

/** Design pixels. The others close up while a row leaves. */
const heights: Readonly<Record<HomeItem['type'], number>> = {
  game: 74,
  match: 74,
  archive: 56,
  archived: 74,
  group: 74,
  archivedGroup: 74,
  invitation: 74,
  leaving: 0,
};

interface RowsProps extends Omit<HomeGamesListProps, 'state'> {
  readonly items: readonly HomeItem[];
  readonly emptyText: string;
  readonly onArchiveTap: () => void;
}

function Rows({ items, bloc, scroller, emptyText, onArchiveTap }: RowsProps) {
  const list = useRef<HTMLUListElement>(null);
  const [top, setTop] = useState(0);
  // What stands above the list comes and goes.
  useLayoutEffect(() => {
    const box = list.current;
    if (!scroller || !box) return;
    const above = box.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    setTop(Math.round(above + scroller.scrollTop));
  });
  const rows = useVirtualizer({
    count: items.length,
    getScrollElement: () => scroller,
    estimateSize: (index) => scaleToScreen(heights[items[index]!.type]),
    getItemKey: (index) => items[index]!.key,
    scrollMargin: top,
    overscan: 6,
    useFlushSync: false,
  });
  // A tablet that is turned has rows of another height.
  useOnChange(scaleToScreen(1), () => rows.measure());
  if (items.length === 0) return <GamesEmptyState text={emptyText} />;
  return (
    <ul ref={list} className={styles.rows} style={{ height: rows.getTotalSize() }}>
      {rows.getVirtualItems().map(({ index, key, start }) => {
        const item = items[index]!;
        return (
          <li
            key={key}
            className={styles.place}
            data-type={item.type}
            data-last={index === items.length - 1 || undefined}
            style={{ transform: `translateY(${start - top}px)` }}
          >
            {item.type === 'archive' ? (
              <ArchiveTitle isOpen={item.isOpen} games={item.games} onTap={onArchiveTap} />
            ) : (
              <Item item={item} bloc={bloc} />
            )}
          </li>
        );
      })}
    </ul>
  );
}

/** Scrolling renders the list anew for every few rows; those that stay needn't be. */
const Item = memo(function Item({ item, bloc }: { item: HomeItem; bloc: HomeBloc }) {
  switch (item.type) {
    case 'match':
      return <NewGameSearchCard />;
    case 'invitation':
      return <GroupInviteRow {...item.invitation} />;
    case 'group':
      return (
        <RowActions actions={groupActions(item.turn.group)}>
          <GroupListRow {...item.turn} />
        </RowActions>
      );
    case 'archivedGroup':
      return <GroupListRow {...item.turn} onOpen={showArchivedGroupSheet} />;
    case 'archived':
      return <GameListRow game={item.game} onOpen={showArchivedItemSheet} />;
    case 'game':
    case 'leaving':
      return (
        <HomeListRowActions game={item.game} bloc={bloc}>
          <GameListRow game={item.game} onOpen={(game) => bloc.add({ type: 'OpenGameEvent', game })} />
        </HomeListRowActions>
      );
  }
});
