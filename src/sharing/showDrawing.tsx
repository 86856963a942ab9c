import { useEffect, useState } from 'react';
import { boardRatio } from '../drawing/boardRatio';
import { DrawingBoard } from '../drawing/DrawingBoard';
import { ReplayBoardView } from '../drawing/ReplayBoardView';
import { renderDrawingPng } from '../drawing/renderDrawingPng';
import { PlayerName } from '../profile/PlayerName';
import type { DrawingData } from '../records/DrawingData';
import type { ShareChannel } from '../records/tracking';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { longTimeOfDay, monthName } from '../state/calendar';
import { delayed } from '../state/waits';
import { DepthButton } from '../ui/buttons/DepthButton';
import { PopupCloseButton } from '../ui/buttons/PopupCloseButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { showPopup } from '../ui/overlays/showPopup';
import { type PictureName, picture } from '../ui/pictures/picture';
import { isTabletLayout, percentOfScreenWidth } from '../ui/units';
import { DrawingFrame } from './DrawingFrame';
import { offerDrawing } from './offerDrawing';
import { SpotlightAddButton } from './SpotlightAddButton';
import styles from './sharing.module.css';
import { useDrawing } from './useDrawing';

/** Shows a large drawing with its artist, word, date and replay. Players can also share their own drawings here. */
export function showDrawing(drawingId: string): void {
  showPopup(<DrawingShareScreen drawingId={drawingId} />);
}

const networks: readonly {
  readonly channel: ShareChannel;
  readonly label: string;
  readonly icon: PictureName;
}[] = [
  { channel: 'save', label: 'Save the picture', icon: 'download_img_icn_stretch' },
  { channel: 'instagram', label: 'Share on Instagram', icon: 'instagram_icn_stretch' },
  { channel: 'facebook', label: 'Share on Facebook', icon: 'facebook_icn_stretch' },
];

function DrawingShareScreen({ drawingId }: { readonly drawingId: string }) {
  const found = useDrawing(drawingId);
  const drawing = found === 'missing' ? undefined : found;
  const [status, setStatus] = useState<'none' | 'drawing' | 'preparingImage'>('none');
  const isSharing = status === 'preparingImage';
  const width = percentOfScreenWidth(isTabletLayout() ? 60 : 80);
  const share = async (channel?: ShareChannel) => {
    if (!drawing) return;
    setStatus('preparingImage');
    await offerDrawing(drawingId, renderDrawingPng(drawing), () => setStatus('none'), channel);
  };
  return (
    <div className={styles.page} data-toasts="top">
      <section className={styles.column} aria-label="Drawing">
        <div style={{ display: 'flex' }}>
          <PopupCloseButton className={styles.close} />
        </div>
        <Labels drawing={drawing} />
        <DrawingFrame drawing={found} width={width} isPreparing={isSharing} isCovered={status === 'drawing'}>
          {status === 'none' && (
            <SoundButton label="Replay" className={styles.replay} onTap={() => setStatus('drawing')}>
              <img src={picture('playback_icn')} alt="" />
            </SoundButton>
          )}
          {status === 'drawing' && drawing && (
            <Replay drawing={drawing} width={width} onEnd={() => setStatus('none')} />
          )}
        </DrawingFrame>
        <p className={styles.date}>{drawing && drawingDateLine(drawing.meta.createdAt.toDate())}&nbsp;</p>
        {drawing && drawing.playerId === service(OwnPlayer).playerId && (
          <div className={styles.actions}>
            <div className={styles.networks}>
              {networks.map(({ channel, label, icon }) => (
                <SoundButton key={channel} label={label} disabled={isSharing} onTap={() => share(channel)}>
                  <img src={picture(icon)} alt="" />
                </SoundButton>
              ))}
            </div>
            <SpotlightAddButton drawing={drawing} />
            <DepthButton label="SHARE" height={46} disabled={isSharing} onTap={() => share()} />
          </div>
        )}
      </section>
    </div>
  );
}

/** Returns a text such as "03:45 pm, 5 March 2024". */
const drawingDateLine = (time: Date): string =>
  `${longTimeOfDay(time).toLowerCase()}, ${time.getDate()} ${monthName(time)} ${time.getFullYear()}`;

/** Shows artist and word. Drawings of deleted players have no artist. */
function Labels({ drawing }: { readonly drawing: DrawingData | undefined }) {
  if (!drawing) return <div className={styles.labels}>&nbsp;</div>;
  const { playerId, meta } = drawing;
  return (
    <div className={styles.labels}>
      {playerId !== '' && (
        <span>
          <img src={picture('share_draw_icn')} alt="Drawn by" />
          <span data-one-line>
            {playerId === service(OwnPlayer).playerId ? 'You' : <PlayerName playerId={playerId} />}
          </span>
        </span>
      )}
      <span>
        <img src={picture('share_word_icn')} alt="Word" />
        <span data-one-line>{meta.word.word.toUpperCase()}</span>
      </span>
    </div>
  );
}

/** Milliseconds for which the finished drawing stays visible after its replay. */
const restTime = 2000;

interface ReplayProps {
  readonly drawing: DrawingData;
  readonly width: number;
  readonly onEnd: () => void;
}

function Replay({ drawing, width, onEnd }: ReplayProps) {
  const [board] = useState(() => new DrawingBoard(drawing));
  // biome-ignore lint/correctness/useExhaustiveDependencies: it plays once
  useEffect(() => {
    let cancel = () => {};
    void board.playDrawing({ leadInPause: false }).then(() => {
      cancel = delayed(restTime, onEnd);
    });
    return () => {
      board.pauseDrawingBoard();
      cancel();
    };
  }, []);
  return <ReplayBoardView board={board} width={width} height={width / boardRatio} />;
}
