import { type UIEvent, useMemo, useRef } from 'react';
import { openPlayerSearchSheet } from '../games/openPlayerSearchSheet';
import { OpponentListService } from '../registry/contracts/OpponentListService';
import { service } from '../registry/services';
import { useBloc, useStream } from '../state/useBloc';
import { useSteps } from '../state/useSteps';
import { SoundButton } from '../ui/buttons/SoundButton';
import { showPopup } from '../ui/overlays/showPopup';
import { picture } from '../ui/pictures/picture';
import { SuggestionDeck } from './cards/SuggestionDeck';
import styles from './GamesTab.module.css';
import type { HomeBloc } from './HomeBloc';
import { type Extent, HomeGamesList } from './HomeGamesList';
import { HomeTopBar } from './HomeTopBar';
import { homeLists } from './homeLists';
import { minPlayers, RecommendedPlayersStrip } from './RecommendedPlayersStrip';
import { RewardsBanner } from './RewardsBanner';
import { VersionInfoDialog } from './VersionInfoDialog';

/** All of the tab together would hold up the screen. */
const extents = ['frame', 'in sight', 'whole'] as const satisfies readonly Extent[];

/** Home's first tab: suggestions, the player's games and recommended players. */
export function GamesTab({ bloc }: { bloc: HomeBloc }) {
  const state = useBloc(bloc);
  const opponents = service(OpponentListService);
  const players = useStream(opponents.recommendedPlayerList, opponents.recommendedPlayers);
  const { data } = state;
  const lists = useMemo(() => data && homeLists(data.rows), [data]);
  /**
   * Without any turns to play, recommended players come first. Decided with the first list, which leaves room for them
   * until they are loaded: nothing moves while the player looks.
   */
  const company = useRef<boolean | undefined>(undefined);
  if (lists) company.current ??= lists.yours.length === 0 && lists.theirs.length > 0;
  const playersOnTop = company.current === true && (!players || players.length >= minPlayers);
  const extent = useSteps(extents);
  return (
    <>
      <HomeTopBar />
      <div className={styles.scroller} data-home-scroller onScrollCapture={keepSwipes}>
        {extent === 'frame' ? (
          <div className={styles.deckPlace} />
        ) : (
          <SuggestionDeck isWhole={extent === 'whole'} />
        )}
        <RewardsBanner />
        <div className={styles.lists}>
          <div
            className={styles.paper}
            style={{ backgroundImage: `url("${picture('light_page_bg')}")` }}
            data-low={playersOnTop || undefined}
          />
          {playersOnTop && <RecommendedPlayersStrip players={players} title="RECOMMENDED PLAYERS" />}
          <HomeGamesList
            lists={lists}
            isComplete={data?.isComplete ?? false}
            archivedGames={data?.archivedGames ?? []}
            hasFailed={state.failure !== undefined}
            extent={extent}
          />
          {extent === 'whole' && players && !playersOnTop && (
            <RecommendedPlayersStrip players={players} title="PLAY SOMEONE NEW" dark />
          )}
          <button
            type="button"
            className={styles.footer}
            aria-label="Version Info"
            onClick={() => showPopup(<VersionInfoDialog />)}
          />
        </div>
      </div>
      <SoundButton label="New game" className={styles.newGame} onTap={() => openPlayerSearchSheet()}>
        <img src={picture('home_hud_but')} alt="" />
      </SoundButton>
    </>
  );
}

/**
 * Keeps a swipe beyond the end of the cards, the players or an open row from turning home's page. Not at their start,
 * where newer browsers would take a pull to the right for Back.
 */
function keepSwipes({ target }: UIEvent): void {
  const { scrollLeft, style } = target as HTMLElement;
  style.overscrollBehaviorX = scrollLeft > 0 ? 'contain' : '';
}
