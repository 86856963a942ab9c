import { type CSSProperties, type Ref, useEffect, useRef, useState } from 'react';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import { TileFace } from '../guessing/board/TileFace';
import { PenciloAvatar } from '../profile/SpecialAvatars';
import type { GameDrawing } from '../records/DrawingData';
import { goHome } from '../services/home/homeNavigation';
import { useLoaded } from '../state/useLoaded';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ResultStage, StageRays } from '../ui/celebration/ResultStage';
import { StreakPageCounter, type StreakPageCounterHandle } from '../ui/celebration/StreakPageCounter';
import type { WonCoins } from '../ui/celebration/useCoinPrize';
import { CoachBubble, EntranceAnimation } from '../ui/coach/CoachBubble';
import { CoachSpot } from '../ui/coach/CoachSpot';
import { CoinCounter, type CoinCounterHandle } from '../ui/coins/CoinCounter';
import { showWaiting } from '../ui/loading/showWaiting';
import { startConfetti } from '../ui/motion/confetti';
import { motions } from '../ui/motion/motions';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { useChoreography } from '../ui/motion/useChoreography';
import { appNavigator } from '../ui/navigation/Navigator';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import { scaleToScreen, screenSize } from '../ui/units';
import { PracticeGuessPage } from './PracticeGuessPage';
import styles from './PracticeResult.module.css';
import { pickArtistDrawing } from './practiceDrawings';

interface PracticeResultProps {
  /** The player's drawing, which Pencilo has guessed. */
  readonly drawing: GameDrawing;
  readonly coins: WonCoins;
}

/** Milliseconds. The drawing shows at once; then its letters turn over one by one. */
const firstLetter = 300;
const letterStep = 80;
const letterTime = 240;
/** Milliseconds. Pencilo's own drawing appears while the coins are still flying. */
const messageAfter = 700;
const rise = { ...motions.rise, duration: 250 };

/**
 * Result of the practice drawing: Pencilo has guessed it, the player earns coins, and Pencilo has sent a drawing
 * back.
 */
export function PracticeResult({ drawing, coins }: PracticeResultProps) {
  const sent = useRef<HTMLDivElement>(null);
  const streak = useRef<StreakPageCounterHandle>(null);
  const counter = useRef<CoinCounterHandle>(null);
  const message = useRef<RevealHandle>(null);
  const guess = useRef<HTMLDivElement>(null);
  const [isReady, setIsReady] = useState(false);
  const letters = [...drawing.meta.word.word.toUpperCase()];
  const stampAt = firstLetter + letters.length * letterStep + letterTime;
  useEffect(() => startConfetti(2500, 'top'), []);
  useChoreography(async (scene) => {
    await scene.wait(stampAt);
    playSound('audio/celebration_text_pops.mp3', 1);
    await scene.wait(300);
    const counted = streak.current?.show({ x: -screenSize().width, y: 0 });
    await scene.wait(messageAfter);
    const paid = coins.won > 0 ? counter.current?.flyCoins(coins.won, sent) : undefined;
    scene.sound('audio/ftue_bubble_pops.mp3');
    await scene.step(message.current?.show());
    await scene.step(Promise.all([counted, paid]));
    await scene.wait(300);
    setIsReady(true);
  });
  return (
    <ResultStage label="Right guess">
      <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
      <StageRays top="calc(14 * var(--hu))" />
      <div className={styles.coins}>
        <CoinCounter ref={counter} startingCoins={coins.before} />
      </div>
      <h1 className={styles.title}>Your drawing was guessed correctly</h1>
      <img className={styles.pencilo} src={picture('pencilo')} alt="" />
      <div ref={sent} className={styles.sent}>
        <div className={styles.drawing}>
          <FinishedDrawing drawing={drawing} width={scaleToScreen(189)} />
        </div>
        <div className={styles.word} style={{ '--letters': letters.length } as CSSProperties}>
          {letters.map((letter, index) => (
            <TileFace
              // biome-ignore lint/suspicious/noArrayIndexKey: the place is the letter
              key={index}
              letter={letter}
              color="correct"
              className={styles.letter}
              style={{ animationDelay: `${firstLetter + index * letterStep}ms` }}
            />
          ))}
        </div>
        <img
          className={styles.tick}
          style={{ animationDelay: `${stampAt}ms` }}
          src={picture('game_over_tick')}
          alt=""
        />
      </div>
      <div className={styles.streak}>
        <StreakPageCounter ref={streak} before={0} after={1} />
      </div>
      <Reveal ref={message} motion={rise} className={styles.message}>
        <PenciloDrawing drawnWord={drawing.meta.word.word} guess={guess} />
      </Reveal>
      {isReady && (
        <CoachSpot target={guess} radius={scaleToScreen(10)}>
          <CoachBubble
            width={254}
            tip={{ side: 'down', at: 0.5 }}
            delay={500}
            origin="bottom"
            className={styles.bubble}
          >
            Pencilo sent you a drawing
            <br />
            Tap here to guess it
            <EntranceAnimation delay={800} className={styles.artist}>
              <PenciloAvatar size={44} />
            </EntranceAnimation>
          </CoachBubble>
        </CoachSpot>
      )}
    </ResultStage>
  );
}

interface PenciloDrawingProps {
  /** The word of the player's drawing. Pencilo draws another one. */
  readonly drawnWord: string;
  readonly guess: Ref<HTMLDivElement>;
}

/** Pencilo's drawing, blurred until the player opens it. */
function PenciloDrawing({ drawnWord, guess }: PenciloDrawingProps) {
  // If this fails, GUESS tries again.
  const veiled = useLoaded(() => pickArtistDrawing(drawnWord), drawnWord);
  const isOpening = useRef(false);
  const open = async () => {
    if (isOpening.current) return;
    isOpening.current = true;
    const endWaiting = veiled ? undefined : showWaiting();
    try {
      const drawing = veiled ?? (await pickArtistDrawing(drawnWord));
      if (drawing) void appNavigator.pushPage(() => <PracticeGuessPage drawing={drawing} />);
      else goHome();
    } catch (error) {
      isOpening.current = false;
      console.error("Pencilo's drawing cannot be loaded", error);
      showToast("Pencilo's drawing could not be loaded. Tap GUESS again");
    } finally {
      endWaiting?.();
    }
  };
  return (
    <>
      <div className={styles.veiled}>
        {veiled && <FinishedDrawing drawing={veiled} width={scaleToScreen(136)} />}
        <img src={picture('groups/group_card_guess_icn')} alt="" />
      </div>
      <div className={styles.offer}>
        <div className={styles.from}>
          <PenciloAvatar size={44} />
          Pencilo sent you a drawing
        </div>
        <div ref={guess}>
          <DepthButton label="GUESS" onTap={open} width={186} height={48} fontSize={23} />
        </div>
      </div>
    </>
  );
}
