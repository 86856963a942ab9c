import type { CSSProperties } from 'react';
import type { GameType } from '../records/GameData';
import { drawingsMade, isEmptyPlayer, type PlayerRecord, playerDisplayName } from '../records/PlayerRecord';
import { noStats, type StatsData } from '../records/StatsData';
import { GameOptions } from '../registry/contracts/GameOptions';
import { GamesService } from '../registry/contracts/GamesService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { openCreateGame, openGame } from '../services/games/gameNavigation';
import { useLoaded } from '../state/useLoaded';
import { DepthButton } from '../ui/buttons/DepthButton';
import { PopupCloseButton } from '../ui/buttons/PopupCloseButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { LongText } from '../ui/frame/LongText';
import { appNavigator } from '../ui/navigation/Navigator';
import { showPopup } from '../ui/overlays/showPopup';
import { useCloseAnd } from '../ui/overlays/useClose';
import { picture } from '../ui/pictures/picture';
import { LevelBadge } from './LevelBadge';
import { PlayerPhoto } from './PlayerPhoto';
import { PlayerTitleBadge } from './PlayerTitleBadge';
import { SpotlightPeek } from './SpotlightPeek';
import styles from './StartGameCard.module.css';

interface StartGameCardProps {
  /** The cached record. The card loads a fresh one when it opens. */
  readonly player: PlayerRecord;
  /** Recorded as the type of a game that is started from here. */
  readonly source?: GameType;
  readonly label: string;
  readonly onPlay: () => void;
  readonly onClose?: () => void;
  /** Opens the options of the game with this player, after the card has closed. */
  readonly onOptions?: () => void;
}

/** Compares another player with the signed-in one, and has a button to play. */
export function StartGameCard({
  player: given,
  source = 'unknown',
  label,
  onPlay,
  onClose,
  onOptions,
}: StartGameCardProps) {
  const closeAnd = useCloseAnd();
  const player = useFreshPlayer(given);
  const me = service(OwnPlayer).currentPlayer;
  const name = playerDisplayName(player);
  return (
    <div className={styles.page}>
      <section className={styles.card} aria-label={name}>
        <img className={styles.sky} src={picture('profile_bg')} alt="" />
        {onOptions ? (
          <SoundButton label="Game options" className={styles.options} onTap={closeAnd(onOptions)}>
            <img src={picture('btn_popup_settings')} alt="" />
          </SoundButton>
        ) : (
          <PopupCloseButton onClose={onClose} />
        )}
        <div className={styles.badge}>
          <LevelBadge playerId={player.user.id} size={82} level={player.user.level ?? 0} showOnline />
        </div>
        <h2 className={styles.name}>
          <LongText>{name}</LongText>
        </h2>
        <PlayerTitleBadge badge={player.user.badge} title={player.user.title} />
        <div
          className={styles.versus}
          style={{ backgroundImage: `url("${picture('profile_popup_strip')}")` }}
        >
          <PlayerPhoto playerId={me.user.id} size={36} />
          <b style={lengthOf('You')}>You</b>
          <i>
            <FitText>vs</FitText>
          </i>
          <b style={lengthOf(name)}>{name}</b>
          <PlayerPhoto playerId={player.user.id} size={36} />
        </div>
        <Comparison one={me} other={player} />
        <DepthButton
          className={styles.play}
          label={label}
          height={44}
          fontSize={20}
          onTap={closeAnd(onPlay)}
        />
        {onOptions && (
          <SoundButton className={styles.leave} onTap={closeAnd(onClose)}>
            Close
          </SoundButton>
        )}
      </section>
      <SpotlightPeek playerId={player.user.id} source={source} />
    </div>
  );
}

function Comparison({ one, other }: { one: PlayerRecord; other: PlayerRecord }) {
  const rows: [label: string, value: (player: PlayerRecord) => string][] = [
    ['Level', ({ user }) => `${user.level ?? 0}`],
    ['Drawings', (player) => `${drawingsMade(player)}`],
    ['Guesses', ({ user }) => `${user.stats?.guessing ?? 0}`],
    ['Guess Rate', ({ user }) => guessRateText(user.stats)],
  ];
  return (
    <dl className={styles.stats}>
      {rows.map(([label, value]) => (
        <div key={label}>
          <Value text={value(one)} />
          <dt>
            <FitText>{label}</FitText>
          </dt>
          <Value text={value(other)} />
        </div>
      ))}
    </dl>
  );
}

function Value({ text }: { text: string }) {
  const number = text.replace('%', '');
  return (
    // The small sign always fits beside a number of up to three digits.
    <dd style={lengthOf(number)}>
      <FitText>
        {number}
        {text !== number && <small>%</small>}
      </FitText>
    </dd>
  );
}

/** Length of the longest word. The styles use it to make the text fit. */
const lengthOf = (text: string) =>
  ({ '--length': Math.max(1, ...text.split(' ').map((word) => word.length)) }) as CSSProperties;

/** Returns "-" until the player has received a drawing. */
function guessRateText({ guessSuccess, drawingsReceived }: StatsData = noStats): string {
  if (drawingsReceived <= 0) return '-';
  return `${Math.min(100, Math.ceil((guessSuccess * 100) / drawingsReceived))}%`;
}

function useFreshPlayer(given: PlayerRecord): PlayerRecord {
  const found = useLoaded(() => service(Players).fetchPlayer(given.user.id), given.user.id);
  return found && !isEmptyPlayer(found) ? found : given;
}

/** Returns the button to play with this player: in the existing game, or in a new one. */
export function waysToPlay(player: PlayerRecord, source: GameType) {
  const game = service(GamesService).findGame(player.user.id);
  return {
    label: game ? 'PLAY' : 'START A GAME',
    onPlay: () => (game ? openGame(game) : openCreateGame(player, source)),
  };
}

/** Shows a player's card, from which a game can be started or continued. Resolves when it is closed. */
export async function showPlayerCard(playerId: string, source: GameType): Promise<void> {
  const isHere = appNavigator.noteTop();
  const player = await service(Players).fetchPlayer(playerId);
  if (isEmptyPlayer(player) || !isHere()) return;
  const game = service(GamesService).findGame(playerId);
  await showPopup(
    <StartGameCard
      player={player}
      source={source}
      {...waysToPlay(player, source)}
      onOptions={game && (() => service(GameOptions).showGameOptions(game))}
    />,
  ).closed;
}
