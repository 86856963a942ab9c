import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { DrawingBoard } from '../drawing/DrawingBoard';
import { ReplayBoardView } from '../drawing/ReplayBoardView';
import { BrushSizesBubble } from '../drawing/tools/BrushSizesBubble';
import { useStrokesBelow } from '../drawing/useStrokesBelow';
import { useStream } from '../state/useBloc';
import { delayed } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { CoachSpot } from '../ui/coach/CoachSpot';
import { Entrance } from '../ui/motion/Entrance';
import { motions } from '../ui/motion/motions';
import { picture } from '../ui/pictures/picture';
import { type Size, screenSize } from '../ui/units';
import styles from './DrawingCoach.module.css';
import type { DrawingTutorialState, PracticeDrawingBloc } from './PracticeDrawingBloc';
import { TappingHand } from './TappingHand';

interface DrawingCoachProps {
  readonly bloc: PracticeDrawingBloc;
  readonly step: DrawingTutorialState;
  readonly board: RefObject<HTMLElement | null>;
  readonly panel: RefObject<HTMLElement | null>;
}

/** The hints of the practice drawing, step by step. The player can use the screen below them. */
export function DrawingCoach({ bloc, step, board, panel }: DrawingCoachProps) {
  switch (step) {
    case 'pencilSize':
      return (
        <CoachSpot target={openToolPage(panel)}>
          <BrushSizesBubble className={styles.overRow} />
          <TappingHand top="22%" />
        </CoachSpot>
      );
    case 'colorPalette':
      return (
        <CoachSpot key="color" target={openToolPage(panel)}>
          <CoachBubble
            width={207}
            tip={{ side: 'down', at: 0.16 }}
            delay={1000}
            origin="bottom left"
            className={styles.overRow}
          >
            <b>Awesome!</b>
            This is your color
            <br />
            palette. Pick a color
          </CoachBubble>
          <TappingHand top="22%" />
        </CoachSpot>
      );
    case 'board':
    case 'needBoardHelp':
      return (
        <CoachSpot key={step} target={board}>
          <StartButton bloc={bloc} />
          <Entrance motion={motions.pop} delay={1100} className={styles.pencilo}>
            <img src={picture('pencilo')} alt="" />
          </Entrance>
          <CoachBubble
            width={209}
            tip={{ side: 'up', at: 0.5 }}
            delay={1000}
            origin="top"
            className={styles.onBoard}
          >
            {step === 'needBoardHelp' && (
              <>
                No Worries!
                <br />
              </>
            )}
            Tap here to start
            <br />
            drawing the word
            <b>{bloc.word.word.toUpperCase()}</b>
          </CoachBubble>
        </CoachSpot>
      );
    case 'keepGoing':
      return (
        <div className={styles.middle}>
          <CoachBubble width={220} delay={200} className={styles.centred}>
            <b>Good going!</b>
            Start drawing now.
          </CoachBubble>
        </div>
      );
    case 'boardHelp':
      return (
        <div className={styles.middle}>
          <CoachBubble width={242} delay={200} className={styles.centred}>
            Do you need help?
            <span className={styles.answers}>
              <SoundButton onTap={() => bloc.add({ type: 'PracticeDismissHelpEvent' })}>No</SoundButton>
              <SoundButton onTap={() => bloc.add({ type: 'PracticeShowBoardHelpEvent' })}>Yes</SoundButton>
            </span>
          </CoachBubble>
        </div>
      );
    case 'none':
      return <SendHint bloc={bloc} panel={panel} />;
    default:
      return null;
  }
}

/** Returns the row of sizes or colours under the tools. */
const openToolPage = (panel: RefObject<HTMLElement | null>) =>
  panel.current?.querySelector<HTMLElement>('section > :last-child') ?? null;

/** Closes the sample by a tap, or by the first stroke, which continues on the board below. */
function StartButton({ bloc }: Pick<DrawingCoachProps, 'bloc'>) {
  const begin = () => bloc.add({ type: 'PracticeDrawingAllowedEvent' });
  return (
    <button
      type="button"
      className={styles.start}
      aria-label="Start drawing"
      {...useStrokesBelow(begin)}
      onClick={begin}
    >
      <Sample board={bloc.sampleBoard} />
    </button>
  );
}

/** Shows on the upper part of the board how to draw the word. */
function Sample({ board }: { readonly board: DrawingBoard }) {
  const paper = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<Size>();
  useLayoutEffect(() => {
    const { clientWidth: width = 0, clientHeight: height = 0 } = paper.current ?? {};
    setSize({ width, height });
  }, []);
  useEffect(() => delayed(300, () => void board.playDrawing()), [board]);
  return (
    <div ref={paper} className={styles.sample}>
      {size && <ReplayBoardView board={board} {...size} showHand />}
    </div>
  );
}

/** Points at SEND after the player has drawn for a while. */
function SendHint({ bloc, panel }: Pick<DrawingCoachProps, 'bloc' | 'panel'>) {
  const isDue = useStream(bloc.sendHint, bloc.sendHint.value);
  const layer = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<{ x: number; y: number; fits: boolean }>();
  useLayoutEffect(() => {
    const buttons = panel.current?.parentElement?.querySelectorAll('button') ?? [];
    const send = [...buttons].find(({ textContent }) => textContent === 'SEND')?.getBoundingClientRect();
    const page = layer.current?.getBoundingClientRect();
    if (!isDue || !send || !page) return setPlace(undefined);
    const unit = screenSize().height / 844;
    const fits = send.x - page.x + 220 * unit <= page.width;
    const x = send.x - page.x - (fits ? 38 : 110) * unit;
    setPlace({ x, y: page.bottom - send.y - 10 * unit, fits });
  }, [isDue, panel]);
  const hide = () => bloc.sendHint.next(false);
  // On tablets the hint covers a part of the board.
  return (
    <div ref={layer} className={styles.middle} {...useStrokesBelow(hide)}>
      {place && (
        <CoachBubble
          width={220}
          tip={{ side: 'down', at: place.fits ? 0.5 : 0.72 }}
          delay={200}
          origin="bottom"
          onHeard={hide}
          style={{ left: place.x, bottom: place.y, width: 'calc(220 * var(--hu))' }}
        >
          Are you done?
          <br />
          Tap here to send
          <br />
          the drawing!
        </CoachBubble>
      )}
    </div>
  );
}
