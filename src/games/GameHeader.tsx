import type { ReactNode } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { PlayerAvatar } from '../profile/PlayerAvatar';
import { useIsOnline } from '../profile/PlayerPhoto';
import { IconAvatar } from '../profile/SpecialAvatars';
import type { PlayerRecord } from '../records/PlayerRecord';
import { goHomeFromGame } from '../services/home/homeNavigation';
import { useBloc } from '../state/useBloc';
import { HeaderBackButton } from '../ui/buttons/HeaderBackButton';
import { HeaderCoinBalance } from '../ui/coins/HeaderCoinBalance';
import { LongText } from '../ui/frame/LongText';
import { showGameSettingsSheet } from './chat/showGameSettingsSheet';
import styles from './GameHeader.module.css';

interface GameHeaderProps {
  readonly game: GameModel;
  /** By default leads home. */
  readonly onBack?: () => void;
  /** A second line under the name. */
  readonly subtitle?: string;
  /** Hides the header and disables its buttons, but keeps its space. */
  readonly hidden?: boolean;
  /** Shown beside the name, such as the chat button. */
  readonly children?: ReactNode;
  /** Replaces the player's coins while a result screen counts what was won. */
  readonly coins?: ReactNode;
}

/** Header of all pages of a game: back button, opponent and coins. */
export function GameHeader({ game, onBack, subtitle, hidden, children, coins }: GameHeaderProps) {
  useBloc(game);
  const { opponentId, opponentPlayer } = game;
  // A random match has no opponent until the first drawing was sent.
  const name = opponentId ? game.opponentName : 'New Game';
  return (
    <header className={styles.header} inert={hidden} data-hidden={hidden || undefined}>
      <HeaderBackButton onTap={onBack ?? goHomeFromGame} />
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
        {subtitle && (
          <div className={styles.subtitle}>
            <LongText>{subtitle}</LongText>
          </div>
        )}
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

function OnlineStatusLabel({ online, text }: { online: boolean; text: string }) {
  return (
    <div className={styles.status} data-online={online || undefined}>
      {text}
    </div>
  );
}
