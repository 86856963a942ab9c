import { useEffect, useState } from 'react';
import config from '../../assets/data/inspiration_config.json';
import { fetchShippedDrawing } from '../data/drawings/fetchShippedDrawing';
import { boardRatio } from '../drawing/boardRatio';
import { DrawingBoard } from '../drawing/DrawingBoard';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import { ReplayBoardView } from '../drawing/ReplayBoardView';
import type { GameDrawing } from '../records/DrawingData';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { SpinningLight } from '../ui/decorations/SpinningLight';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { useLoadedOrMissing } from '../ui/loading/useLoadedOrMissing';
import { picture } from '../ui/pictures/picture';
import { scaleToScreen } from '../ui/units';
import styles from './dialogs.module.css';

const ink = 0xff2b2b45;

interface InspirationIntroDialogProps {
  readonly onExplore: () => void;
  readonly onDismiss: () => void;
}

/** Shows how a picture is traced, with one of the sample drawings. */
export function InspirationIntroDialog({ onExplore, onDismiss }: InspirationIntroDialogProps) {
  const [file] = useState(() => config.drawings[Math.floor(Math.random() * config.drawings.length)]!);
  const sample = useLoadedOrMissing(() => fetchShippedDrawing(file), file);
  const width = scaleToScreen(260);
  return (
    <div className={styles.intro}>
      <div className={styles.rays}>
        <SpinningLight />
      </div>
      <img className={styles.logo} src={picture('inspiration/inspiration_logo')} alt="Inspiration" />
      <div className={styles.paper} style={{ width, height: width / boardRatio }}>
        {sample && sample !== 'missing' ? (
          <Tracing drawing={sample} width={width} />
        ) : (
          <LoadingSpinner size={30} />
        )}
      </div>
      <p>{'Trace images on canvas, get inspired\nand draw better'}</p>
      <DepthButton label="EXPLORE" width={250} height={50} fontSize={22} onTap={onExplore} />
      <SoundButton className={styles.dismiss} onTap={onDismiss}>
        I don't need help
      </SoundButton>
    </div>
  );
}

/** Shows a hand that traces a pale drawing, again and again. */
function Tracing({ drawing, width }: { readonly drawing: GameDrawing; readonly width: number }) {
  const [board] = useState(() => new DrawingBoard(drawing, { overrideColor: ink, movesOnlyTiming: true }));
  useEffect(() => {
    void board.playDrawing({ repeat: true });
    return () => board.close();
  }, [board]);
  return (
    <>
      <div className={styles.pale}>
        <FinishedDrawing drawing={drawing} width={width} />
      </div>
      <ReplayBoardView board={board} width={width} height={width / boardRatio} background="none" showHand />
    </>
  );
}
