import { useRef } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { InventoryService } from '../../registry/contracts/InventoryService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { PraiseImage } from '../../ui/celebration/PraiseImage';
import { ResultTurnCard, type ResultTurnCardHandle } from '../../ui/celebration/ResultTurnCard';
import { RewardBanner, type RewardBannerHandle } from '../../ui/celebration/RewardBanner';
import { RisingReveal, type RisingRevealHandle } from '../../ui/celebration/RisingReveal';
import { StreakPageCounter, type StreakPageCounterHandle } from '../../ui/celebration/StreakPageCounter';
import { CoinCounter, type CoinCounterHandle } from '../../ui/coins/CoinCounter';
import { LevelUpCard, type LevelUpCardHandle } from '../../ui/levels/LevelUpCard';
import { XpPanel, type XpPanelHandle } from '../../ui/levels/XpPanel';
import type { Choreography } from '../../ui/motion/Choreography';
import { startConfetti } from '../../ui/motion/confetti';
import { Later } from '../../ui/motion/Later';
import { moves } from '../../ui/motion/moves';
import { Reveal, type RevealHandle } from '../../ui/motion/Reveal';
import { useChoreography } from '../../ui/motion/useChoreography';
import { picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import { screenSize } from '../../ui/units';
import styles from './CorrectGuessResult.module.css';
import type { WonCoins } from './earnWordCoins';
import { turnCardTexts } from './turnStatus';

interface CorrectGuessResultProps {
  readonly game: GameModel;
  /** The artist sees it after the playback. */
  readonly isArtist?: boolean;
  readonly coins: WonCoins;
  readonly progress?: ProgressResult;
  readonly streak: { readonly before: number; readonly after: number };
  readonly onContinue: () => unknown;
}

const fadeTime = 300;
const confettiTime = 5000;
const noOffset = { top: 0, height: 0 };

/** Celebrates a guessed word, one thing after the other, and ends with the way on. */
export function CorrectGuessResult({
  game,
  isArtist = false,
  coins,
  progress,
  streak,
  onContinue,
}: CorrectGuessResultProps) {
  const content = useRef<RevealHandle>(null);
  const praise = useRef<RisingRevealHandle>(null);
  const title = useRef<RisingRevealHandle>(null);
  const counter = useRef<StreakPageCounterHandle>(null);
  const banner = useRef<RewardBannerHandle>(null);
  const balance = useRef<CoinCounterHandle>(null);
  const xpPanel = useRef<XpPanelHandle>(null);
  const levelUp = useRef<LevelUpCardHandle>(null);
  const turnCard = useRef<ResultTurnCardHandle>(null);
  const gained = progress?.gained ?? 0;

  const celebrate = async (scene: Choreography) => {
    const { width, height } = screenSize();
    const praiseBox = boxOf(praise.current?.element);
    const titleBox = boxOf(title.current?.element);
    const praiseWay = height / 2 - titleBox.height - praiseBox.top - praiseBox.height / 2;
    void praise.current?.show({ x: 0, y: praiseWay });
    await scene.wait(100);
    void title.current?.show({ x: 0, y: height / 2 - titleBox.top });
    await scene.wait(1000);

    const page = counter.current;
    const pageWidth = page?.element?.clientWidth ?? 0;
    await scene.step(page?.show({ x: -width / 2 - pageWidth / 2, y: height / 3 }));
    scene.own(startConfetti(confettiTime, 'top'));
    await scene.step(banner.current?.show());
    await scene.wait(1400);
    await scene.step(balance.current?.flyCoins(coins.won, banner.current?.coinIcon));
    await scene.wait(400);

    if (gained > 0) {
      void banner.current?.showXp();
      void xpPanel.current?.show();
      await scene.wait(1000);
      await scene.step(xpPanel.current?.award(banner.current?.xpIcon, gained));
      await scene.wait(300);
    }
    if (levelUp.current) {
      void content.current?.hide();
      await scene.step(levelUp.current.play(scene));
      await scene.wait(300);
      // The level has brought coins too.
      balance.current?.show(service(InventoryService).inventory.coins);
      void content.current?.show();
    }
  };

  useChoreography(async (scene) => {
    await scene.wait(fadeTime);
    try {
      await celebrate(scene);
    } finally {
      // Whatever went wrong above, there is a way on.
      void content.current?.show();
      await turnCard.current?.show();
    }
  });

  const name = ellipsize(game.opponentName, 20);
  return (
    <section className={styles.page} aria-label="Right guess">
      <Reveal ref={content} shown move={moves.fade} className={styles.content}>
        <Later by={50}>
          <div className={styles.rays} />
        </Later>
        <Later by={150}>
          <img className={styles.cheer} src={picture('pencilo')} alt="" />
        </Later>
        <div className={styles.middle}>
          <div className={styles.praise}>
            <PraiseImage ref={praise} streak={streak.after} />
          </div>
          <RisingReveal ref={title} wayTime={400} className={styles.title}>
            {isArtist ? `${name} guessed your drawing correctly` : 'You guessed the drawing correctly'}
          </RisingReveal>
          <div className={styles.gap} />
          <div className={styles.streak}>
            <Later by={300}>
              <StreakPageCounter ref={counter} before={streak.before} after={streak.after} />
            </Later>
          </div>
          <div className={styles.banner}>
            <Later by={500}>
              <RewardBanner ref={banner} coins={coins.won} xp={gained} />
            </Later>
          </div>
          <div className={styles.card}>
            <Later by={100}>
              <ResultTurnCard ref={turnCard} {...turnCardTexts(game, isArtist)} onContinue={onContinue} />
            </Later>
          </div>
        </div>
        <div className={styles.coins}>
          <Later by={200}>
            <CoinCounter ref={balance} startingCoins={coins.before} />
          </Later>
        </div>
        {!isArtist && progress && gained > 0 && (
          <div className={styles.xp}>
            <Later by={700}>
              <XpPanel ref={xpPanel} level={progress.level} xp={progress.xp} />
            </Later>
          </div>
        )}
      </Reveal>
      {!isArtist && progress?.reward && (
        <Later by={800}>
          <LevelUpCard ref={levelUp} result={progress} />
        </Later>
      )}
    </section>
  );
}

const boxOf = (element: Element | null | undefined) => element?.getBoundingClientRect() ?? noOffset;
