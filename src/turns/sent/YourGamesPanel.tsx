import { useVirtualizer } from '@tanstack/react-virtual';
import { type Ref, type RefObject, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { openPlayerSearchSheet } from '../../games/openPlayerSearchSheet';
import { GamesService } from '../../registry/contracts/GamesService';
import { service } from '../../registry/services';
import { openGame } from '../../services/games/gameNavigation';
import { listen } from '../../state/listen';
import { useStream } from '../../state/useBloc';
import { inNextFrame } from '../../state/waits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import type { Motion } from '../../ui/motion/motions';
import { play } from '../../ui/motion/play';
import { useOnTop } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import { scaleToScreen } from '../../ui/units';
import { GameTurnTile } from './GameTurnTile';
import styles from './games.module.css';
import { YourTurnCard } from './YourTurnCard';

export interface YourGamesHandle {
  show(): Promise<void>;
}

interface YourGamesPanelProps {
  readonly ref: Ref<YourGamesHandle>;
  /** Opens the first game in which it is the player's turn after a while. */
  readonly autoOpen: boolean;
}

const rise: Motion = {
  frames: [
    { translate: '0 60px', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
  easing: 'ease-out',
};
const slide: Motion = {
  frames: [
    { translate: '50px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
  easing: 'ease-out',
};

/** The player's games at the lower edge of the screen. */
export function YourGamesPanel({ ref, autoOpen }: YourGamesPanelProps) {
  const panel = useRef<HTMLElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const [isShown, setShown] = useState(false);
  /** True once the animations have ended. Only then the time until a game opens by itself starts. */
  const [isStill, setStill] = useState(false);
  useImperativeHandle(
    ref,
    () => ({
      async show() {
        setShown(true);
        await Promise.all([play(panel, rise), play(list, slide, { delay: 300 })]);
        setStill(true);
      },
    }),
    [],
  );
  return (
    <section ref={panel} className={styles.panel} inert={!isShown} aria-label="Your games">
      <img className={styles.cheer} src={picture('pencilo')} alt="" />
      <div className={styles.ground}>
        <h2>YOUR GAMES</h2>
        <div ref={list} className={styles.tiles}>
          <Tiles autoOpen={autoOpen && isStill} scroller={list} />
        </div>
      </div>
    </section>
  );
}

interface TilesProps {
  readonly autoOpen: boolean;
  readonly scroller: RefObject<HTMLElement | null>;
}

const tileWidth = 110;

function Tiles({ autoOpen, scroller }: TilesProps) {
  const all = service(GamesService);
  const games = useStream(all.gameList, all.loadedGames());
  const opensItself = useUndisturbed(autoOpen);
  const active = games.filter((game) => !game.isGameArchivedByMe);
  const tiles = [
    ...active
      .filter((game) => game.isMyTurn)
      .map((game, index) => (
        <YourTurnCard key={game.id} game={game} opensItself={index === 0 && opensItself} />
      )),
    <StartNewGameTile key="new" />,
    ...active
      .filter((game) => !game.isMyTurn)
      .map((game) => (
        <GameTurnTile
          key={game.id}
          game={game}
          turn="Their Turn"
          action="CHAT"
          showOnline
          onTap={() => openGame(game)}
        />
      )),
  ];
  // Renders only the visible tiles, since some players have hundreds of games.
  const places = useVirtualizer({
    horizontal: true,
    count: tiles.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => scaleToScreen(tileWidth),
    getItemKey: (index) => tiles[index]!.key ?? index,
    overscan: 2,
  });
  // The width of the tiles depends on the window's size, for example after turning a tablet.
  useEffect(() => listen(window, { resize: () => inNextFrame(() => places.measure()) }), [places]);
  return (
    <div className={styles.row} style={{ width: places.getTotalSize() }}>
      {places.getVirtualItems().map(({ index, key, start }) => (
        <div key={key} className={styles.place} style={{ transform: `translateX(${start}px)` }}>
          {tiles[index]}
        </div>
      ))}
    </div>
  );
}

/**
 * True until the player touches anything or another page covers this one. Before `isWanted` only buttons count, such as
 * the one that shares the drawing: other taps hurry the celebration.
 */
function useUndisturbed(isWanted: boolean): boolean {
  const onTop = useOnTop();
  const [isDisturbed, setDisturbed] = useState(false);
  useEffect(() => {
    if (isWanted && !onTop) return setDisturbed(true);
    const disturb = ({ target }: Event) => {
      if (isWanted || (target as Element).closest('button')) setDisturbed(true);
    };
    return listen(window, { pointerdown: disturb, keydown: disturb, wheel: disturb });
  }, [isWanted, onTop]);
  return isWanted && !isDisturbed;
}

function StartNewGameTile() {
  return (
    <SoundButton className={styles.tile} onTap={openPlayerSearchSheet}>
      <img className={styles.start} src={picture('tray_start_but')} alt="" />
      <span className={styles.turn}>
        <FitText>Start a new</FitText>
      </span>
      <span className={styles.name}>Game</span>
    </SoundButton>
  );
}
