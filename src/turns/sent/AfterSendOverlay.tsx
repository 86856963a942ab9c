import { useContext, useEffect, useRef } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { AnimatedOkayButton } from '../../drawing/AnimatedOkayButton';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { ResultStage, StageRays, stageContent } from '../../ui/celebration/ResultStage';
import { LevelUpCard, type LevelUpCardHandle } from '../../ui/levels/LevelUpCard';
import { SentTick, type SentTickHandle } from '../../ui/levels/SentTick';
import { XpPanel, type XpPanelHandle } from '../../ui/levels/XpPanel';
import type { Choreography } from '../../ui/motion/Choreography';
import { Later } from '../../ui/motion/Later';
import { type Move, moves } from '../../ui/motion/moves';
import { Reveal, type RevealHandle } from '../../ui/motion/Reveal';
import { useChoreography } from '../../ui/motion/useChoreography';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey, useOnTop } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import type { SentDrawing } from '../draw/GameDraw';
import styles from './AfterSendOverlay.module.css';
import { ShareItButton } from './ShareItButton';
import { type YourGamesHandle, YourGamesPanel } from './YourGamesPanel';

const fromLeft: Move = {
  frames: [
    { translate: '-10px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
};
const fromRight: Move = {
  frames: [
    { translate: '10px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 300,
};

/** Until the page above has slid into its place. */
const coverTime = 500;

interface AfterSendOverlayProps {
  readonly game: GameModel;
  readonly sent: SentDrawing;
}

/** The drawing is on its way: what it earned, and what to do next. */
export function AfterSendOverlay({
  game,
  sent: { picture: image, progress, drawingNumber },
}: AfterSendOverlayProps) {
  const content = useRef<RevealHandle>(null);
  const gained = useRef<RevealHandle>(null);
  const icon = useRef<HTMLImageElement>(null);
  const xp = useRef<XpPanelHandle>(null);
  const levelUp = useRef<LevelUpCardHandle>(null);
  const tick = useRef<SentTickHandle>(null);
  const label = useRef<RevealHandle>(null);
  const name = useRef<RevealHandle>(null);
  const share = useRef<RevealHandle>(null);
  const okay = useRef<RevealHandle>(null);
  const games = useRef<YourGamesHandle>(null);
  const cheer = useRef<RevealHandle>(null);

  const showGain = async (scene: Choreography, amount: number) => {
    service(AudioService).playSoundAfter(50, 'audio/ftue_bubble_pops.mp3');
    await scene.step(Promise.all([gained.current?.show(), xp.current?.show()]));
    await scene.wait(50);
    await scene.step(xp.current?.award(icon, amount));
    await scene.wait(500);
    void xp.current?.hide();
    void gained.current?.hide();
  };

  useChoreography(async (scene) => {
    await scene.step(content.current?.show());
    await scene.wait(300);
    if (progress && progress.gained > 0) await showGain(scene, progress.gained);
    if (levelUp.current) {
      void content.current?.hide();
      await scene.step(levelUp.current.play(scene));
      await scene.step(content.current?.show());
    }
    await scene.step(tick.current?.play());
    await scene.step(label.current?.show());
    await scene.step(name.current?.show());
    await scene.step(share.current?.show());
    await scene.step(okay.current?.show());
    await scene.wait(500);
    await scene.step(games.current?.show());
    await scene.step(cheer.current?.show());
  });

  useEndWhenCovered();

  return (
    <ResultStage>
      <Reveal ref={content} move={moves.fade} className={stageContent}>
        <StageRays top="calc(-4 * var(--hu))" />
        {progress && progress.gained > 0 && (
          <div className={styles.xp}>
            <Later by={50}>
              <XpPanel ref={xp} level={progress.level} xp={progress.xp} />
            </Later>
          </div>
        )}
        <div className={styles.column} role="status">
          <div className={styles.tick}>
            <Later by={150}>
              <SentTick ref={tick} />
            </Later>
          </div>
          <Reveal ref={label} move={fromLeft} className={styles.label}>
            Your drawing was sent to
          </Reveal>
          <Reveal ref={name} move={fromRight} className={styles.name}>
            {game.opponentName}
          </Reveal>
          <Later by={200}>
            <ShareItButton ref={share} image={image} />
          </Later>
          <Later by={250}>
            <AnimatedOkayButton ref={okay} onTap={() => goHome(HomeTab.games, true)} />
          </Later>
        </div>
        <Later by={400}>
          {drawingNumber > 1 ? (
            <YourGamesPanel ref={games} autoOpen />
          ) : (
            <Reveal ref={cheer} move={moves.rise} className={styles.cheer}>
              <img src={picture('pencilo')} alt="" />
            </Reveal>
          )}
        </Later>
      </Reveal>
      {progress && progress.gained > 0 && (
        <Later by={100}>
          <Reveal ref={gained} className={styles.gained}>
            {progress.gained}
            <img ref={icon} src={picture('xp_reward_icn')} alt="experience" />
          </Reveal>
        </Later>
      )}
      {progress?.reward && (
        <Later by={500}>
          <LevelUpCard ref={levelUp} result={progress} />
        </Later>
      )}
    </ResultStage>
  );
}

/** The next game has opened above: nobody comes back to a drawing that is sent. */
function useEndWhenCovered(): void {
  const page = useContext(PageKey);
  const isOnTop = useOnTop();
  useEffect(() => {
    if (isOnTop || page === undefined) return;
    const timer = setTimeout(() => appNavigator.remove(page), coverTime);
    return () => clearTimeout(timer);
  }, [isOnTop, page]);
}
