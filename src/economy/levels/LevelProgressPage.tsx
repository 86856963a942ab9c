import { useLayoutEffect, useMemo, useRef } from 'react';
import { LevelBadge } from '../../profile/LevelBadge';
import { relativeTimeText } from '../../profile/lastOnlineText';
import { PlayerTitleBadge } from '../../profile/PlayerTitleBadge';
import { useOwnPlayer } from '../../profile/usePlayer';
import { playerDisplayName } from '../../records/PlayerRecord';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { PageHeader } from '../../ui/frame/PageHeader';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { badgeName, picture, type SmallPicture, smallPicture } from '../../ui/pictures/picture';
import styles from './LevelProgressPage.module.css';
import { showEarnedBadge } from './showEarnedBadge';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    '/levelProgress': [];
  }
}

/** Shows all levels with their rewards, and the player's progress. */
export default function LevelProgressPage() {
  const levels = useMemo(() => service(LevelProgressionService), []);
  const progress = useStream(levels.progress, levels.currentProgress);
  return (
    <ScreenBackground className={styles.page}>
      <PageHeader title="Level Progression" />
      {progress ? (
        <>
          <LevelList level={progress.level} />
          <PlayerCard {...progress} />
        </>
      ) : (
        <LoadingSpinner />
      )}
    </ScreenBackground>
  );
}

/** The page opens with this many rows above the player's own. */
const levelsAbove = 3;

function LevelList({ level: reached }: { level: number }) {
  const { levels, stats } = service(LevelProgressionService);
  const top = useRef<HTMLLIElement>(null);
  useLayoutEffect(() => {
    top.current?.scrollIntoView();
  }, []);
  return (
    <ul className={styles.list}>
      {levels.map(({ reward }, index) => {
        const level = index + 1;
        const state = level > reached ? 'ahead' : level === reached ? 'current' : 'done';
        const completedAt = stats.levelStats?.[level]?.completedAt;
        const ago = completedAt ? relativeTimeText(completedAt.toMillis()) : '';
        const labels = { ahead: 'Not Started', current: 'You are here', done: `Completed ${ago}` };
        const gift = `giftColor${(level % 4) + 1}_${state === 'ahead' ? 'close' : 'open'}` as SmallPicture;
        const { badge, title = '' } = reward;
        const symbol = (
          <img
            className={styles.symbol}
            src={badge ? smallPicture(badgeName(badge)) : smallPicture(gift)}
            alt=""
            loading="lazy"
          />
        );
        return (
          <li
            key={level}
            ref={level === reached - levelsAbove ? top : undefined}
            className={styles.row}
            data-state={state}
            aria-current={state === 'current' || undefined}
          >
            {badge && state !== 'ahead' ? (
              <SoundButton
                label={`Your badge: ${title}`}
                className={styles.earned}
                onTap={() => showEarnedBadge({ badge, title, level })}
              >
                {symbol}
              </SoundButton>
            ) : (
              symbol
            )}
            <div>
              <strong>Level {level}</strong>
              <span>{labels[state]}</span>
            </div>
            {state !== 'ahead' && <img className={styles.tick} src={smallPicture('tick_frame_18')} alt="" />}
          </li>
        );
      })}
    </ul>
  );
}

interface PlayerCardProps {
  readonly level: number;
  readonly xp: number;
  readonly fraction: number;
}

function PlayerCard({ level, xp, fraction }: PlayerCardProps) {
  const player = useOwnPlayer();
  const needed = service(LevelProgressionService).levelXpThreshold(level);
  return (
    <footer className={styles.card}>
      <LevelBadge playerId={player.user.id} size={78} level={level} />
      <div className={styles.who}>
        <h2>{playerDisplayName(player)}</h2>
        <div className={styles.facts}>
          <span className={styles.xp}>
            <img src={picture('xp_icn')} alt="" />
            <i style={{ scale: `${fraction} 1` }} />
            <b>{needed > 0 ? `${xp} / ${needed}` : xp}</b>
          </span>
          <PlayerTitleBadge
            badge={player.user.badge}
            title={player.user.title}
            textSize={12}
            color="#656565"
          />
        </div>
      </div>
    </footer>
  );
}
