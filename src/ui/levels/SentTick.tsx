import { type Ref, useImperativeHandle, useRef } from 'react';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { motions } from '../motion/motions';
import { play, unseen } from '../motion/play';
import { type FramePlayer, FrameSequence } from '../pictures/FrameSequence';
import styles from './levels.module.css';

export interface SentTickHandle {
  /** Resolves when the tick is drawn. */
  play(): Promise<void>;
}

/** A tick that confirms that something has been sent. */
export function SentTick({ ref }: { ref: Ref<SentTickHandle> }) {
  const box = useRef<HTMLDivElement>(null);
  const frames = useRef<FramePlayer>(null);
  useImperativeHandle(
    ref,
    () => ({
      async play() {
        service(AudioService).playSoundAfter(400, 'audio/sent_drawing.mp3', 0);
        void play(box, motions.fade, { delay: 100, duration: 200 });
        await delayMilliseconds(150);
        await frames.current?.play();
      },
    }),
    [],
  );
  return (
    <div ref={box} style={unseen}>
      <FrameSequence ref={frames} name="tick_frame_" duration={1000} className={styles.sentTick} />
    </div>
  );
}
