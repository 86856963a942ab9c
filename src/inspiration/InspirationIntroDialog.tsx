import { useEffect, useState } from 'react';
import { boardRatio } from '../drawing/boardRatio';
import { DrawingBoard } from '../drawing/DrawingBoard';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import { ReplayBoardView } from '../drawing/ReplayBoardView';
import type { GameDrawing } from '../records/DrawingData';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { SpinningLight } from '../ui/decorations/SpinningLight';
import { picture } from '../ui/pictures/picture';
import { scaleToScreen } from '../ui/units';
import styles from './dialogs.module.css';

const ink = 0xff2b2b45;

interface InspirationIntroDialogProps {
  readonly drawing: GameDrawing;
  readonly onExplore: () => void;
  readonly onDismiss: () => void;
}

/** Shows a hand that traces a pale picture, again and again. */
export function InspirationIntroDialog({ drawing, onExplore, onDismiss }: InspirationIntroDialogProps) {
  const [board] = useState(() => new DrawingBoard(drawing, { overrideColor: ink, movesOnlyTiming: true }));
  const width = scaleToScreen(260);
  useEffect(() => {
    void board.playDrawing({ repeat: true });
    return () => board.close();
  }, [board]);
  return (
    <div className={styles.intro}>
      <div className={styles.rays}>
        <SpinningLight />
      </div>
      <img className={styles.logo} src={picture('inspiration/inspiration_logo')} alt="Inspiration" />
      <div className={styles.paper}>
        <div className={styles.pale}>
          <FinishedDrawing drawing={drawing} width={width} />
        </div>
        <ReplayBoardView board={board} width={width} height={width / boardRatio} background="none" showHand />
      </div>
      <p>{'Trace images on canvas, get inspired\nand draw better'}</p>
      <DepthButton label="EXPLORE" width={250} height={50} fontSize={22} onTap={onExplore} />
      <SoundButton className={styles.dismiss} onTap={onDismiss}>
        I don't need help
      </SoundButton>
    </div>
  );
}
