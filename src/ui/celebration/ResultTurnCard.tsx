import { type Ref, useImperativeHandle, useRef } from 'react';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { DepthButton } from '../buttons/DepthButton';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import styles from './celebration.module.css';

export interface TurnCardTexts {
  readonly message: string;
  readonly label: string;
}

export interface ResultTurnCardHandle {
  show(): Promise<void>;
}

interface ResultTurnCardProps extends TurnCardTexts {
  readonly onContinue: () => unknown;
  readonly ref: Ref<ResultTurnCardHandle>;
}

/** Says what comes next. Its button works only once. */
export function ResultTurnCard({ message, label, onContinue, ref }: ResultTurnCardProps) {
  const text = useRef<RevealHandle>(null);
  const button = useRef<RevealHandle>(null);
  const isTapped = useRef(false);

  useImperativeHandle(
    ref,
    () => ({
      async show() {
        service(AudioService).playSoundAfter(350, 'audio/ftue_bubble_pops.mp3', 1);
        void text.current?.show();
        await button.current?.show({ delay: 300 });
      },
    }),
    [],
  );

  const tap = () => {
    if (isTapped.current) return;
    isTapped.current = true;
    return onContinue();
  };
  return (
    <div className={styles.card}>
      <Reveal ref={text} className={styles.message}>
        {message}
      </Reveal>
      <Reveal ref={button}>
        <DepthButton label={label} onTap={tap} width={250} height={45} fontSize={24} />
      </Reveal>
    </div>
  );
}
