import type { ReactNode } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { PlayerAvatar } from '../profile/PlayerAvatar';
import { useIsOnline } from '../profile/PlayerPhoto';
import { IconAvatar } from '../profile/SpecialAvatars';
import type { PlayerRecord } from '../records/PlayerRecord';
import { goHome, HomeTab } from '../services/home/homeNavigation';
import { useBloc } from '../state/useBloc';
import { HeaderBackButton } from '../ui/buttons/HeaderBackButton';
import { HeaderCoinBalance } from '../ui/coins/HeaderCoinBalance';
import { LongText } from '../ui/frame/LongText';
import { showGameSettingsSheet } from './chat/showGameSettingsSheet';
import styles from './GameHeader.module.css';

interface GameHeaderProps {
  readonly game: GameModel;
  /** By default the way leads home, out of the game. */
  readonly onBack?: () => void;
  /** A second line under the name. */
  readonly subtitle?: string;
  /** Keeps its room, but neither shows nor takes taps. */
  readonly hidden?: boolean;
  /** Beside the name: the way to the game's chat. */
  readonly children?: ReactNode;
  /** Shown in place of the player's coins, while a result screen counts what was won. */
  readonly coins?: ReactNode;
}

/** The opponent, the way back and the coins above every page of a game. */
export function GameHeader({ game, onBack, subtitle, hidden, children, coins }: GameHeaderProps) {
  useBloc(game);
  const { opponentId, opponentPlayer } = game;
  // A random match finds its opponent after the first drawing.
  const name = opponentId ? game.opponentName : 'New Game';
  return (
    <header className={styles.header} inert={hidden} data-hidden={hidden || undefined}>
      <HeaderBackButton onTap={onBack ?? (() => goHome(HomeTab.games, true))} />
      {opponentId ? (
        <PlayerAvatar
          playerId={opponentId}
          size={40}
          source={game.game?.type}
          cardDisabled
          onTap={game.state.storage === 'store' ? () => showGameSettingsSheet(game) : undefined}
        />
      ) : (
        <IconAvatar size={40} />
      )}
      <div className={styles.who}>
        <div className={styles.name}>
          <LongText>{name}</LongText>
        </div>
        {subtitle && <div className={styles.subtitle}>{subtitle}</div>}
        {opponentId && <OnlineStatus playerId={opponentId} player={opponentPlayer} />}
      </div>
      {children}
      <div className={styles.coins}>{coins ?? <HeaderCoinBalance />}</div>
    </header>
  );
}

function OnlineStatus({ playerId, player }: { playerId: string; player: PlayerRecord | undefined }) {
  const online = useIsOnline(playerId);
  const status = online ? 'Online' : 'Offline';
  return (
    <OnlineStatusLabel
      online={online}
      text={player ? `${status} | Level ${player.user.level ?? 0}` : status}
    />
  );
}

export function OnlineStatusLabel({ online, text }: { online: boolean; text: string }) {
  return (
    <div className={styles.status} data-online={online || undefined}>
      {text}
    </div>
  );
}
