import { useEffect, useRef, useState } from 'react';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import { PenciloAvatar } from '../profile/SpecialAvatars';
import type { GameDrawing } from '../records/DrawingData';
import { goHome } from '../services/home/homeNavigation';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ResultStage } from '../ui/celebration/ResultStage';
import type { WonCoins } from '../ui/celebration/useCoinPrize';
import { CoachBubble, EntranceAnimation } from '../ui/coach/CoachBubble';
import { CoachSpot } from '../ui/coach/CoachSpot';
import { CoinCounter, type CoinCounterHandle } from '../ui/coins/CoinCounter';
import { startConfetti } from '../ui/motion/confetti';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { useChoreography } from '../ui/motion/useChoreography';
import { appNavigator } from '../ui/navigation/Navigator';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import { scaleToScreen } from '../ui/units';
import { PracticeGuessPage } from './PracticeGuessPage';
import styles from './PracticeResult.module.css';
import { pickArtistDrawing } from './practiceDrawings';

interface PracticeResultProps {
  /** What Pencilo has guessed. */
  readonly drawing: GameDrawing;
  readonly coins: WonCoins;
}

/** Pencilo was right, pays, and has drawn something too. */
export function PracticeResult({ drawing, coins }: PracticeResultProps) {
  const title = useRef<RevealHandle>(null);
  const sent = useRef<RevealHandle>(null);
  const counter = useRef<CoinCounterHandle>(null);
  const message = useRef<RevealHandle>(null);
  const guess = useRef<HTMLDivElement>(null);
  const [isReady, setIsReady] = useState(false);
  useEffect(() => startConfetti(2500, 'top'), []);
  useChoreography(async (scene) => {
    playSound('audio/celebration_text_pops.mp3', 1);
    await scene.step(title.current?.show());
    await scene.wait(100);
    await scene.step(sent.current?.show());
    await scene.wait(400);
    if (coins.won > 0) await scene.step(counter.current?.flyCoins(coins.won, sent.current?.element));
    scene.sound('audio/ftue_bubble_pops.mp3');
    await scene.step(message.current?.show());
    await scene.wait(300);
    setIsReady(true);
  });
  return (
    <ResultStage label="Right guess" className={styles.result}>
      <div className={styles.coins}>
        <CoinCounter ref={counter} startingCoins={coins.before} />
      </div>
      <Reveal ref={title} className={styles.title}>
        <img src={picture('game_over_tick')} alt="" />
        Your drawing was guessed correctly
      </Reveal>
      <Reveal ref={sent} className={styles.sent}>
        <FinishedDrawing drawing={drawing} width={scaleToScreen(170)} />
        <b>{drawing.meta.word.word.toUpperCase()}</b>
      </Reveal>
      <Reveal ref={message} className={styles.message}>
        <PenciloAvatar size={44} />
        Pencilo sent you a drawing
        <div ref={guess} className={styles.guess}>
          <GuessButton drawnWord={drawing.meta.word.word} />
        </div>
      </Reveal>
      {isReady && (
        <CoachSpot target={guess} radius={scaleToScreen(10)}>
          <CoachBubble
            image="ftue_bubble_7"
            width={279}
            height={115}
            textPlace={-0.3}
            delay={500}
            origin="bottom"
            className={styles.bubble}
          >
            Pencilo sent you a drawing
            <br />
            Tap here to guess it
            <EntranceAnimation delay={800} className={styles.artist}>
              <PenciloAvatar size={40} />
            </EntranceAnimation>
          </CoachBubble>
        </CoachSpot>
      )}
    </ResultStage>
  );
}

function GuessButton({ drawnWord }: { readonly drawnWord: string }) {
  const isOpening = useRef(false);
  const open = async () => {
    if (isOpening.current) return;
    isOpening.current = true;
    try {
      const drawing = await pickArtistDrawing(drawnWord);
      if (drawing) void appNavigator.pushPage(() => <PracticeGuessPage drawing={drawing} />);
      else goHome();
    } catch (error) {
      isOpening.current = false;
      console.error("Pencilo's drawing cannot be loaded", error);
      showToast("Pencilo's drawing did not arrive. Tap GUESS again");
    }
  };
  return <DepthButton label="GUESS" onTap={open} width={250} height={48} fontSize={24} />;
}
