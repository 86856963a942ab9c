import type { CSSProperties, ReactNode } from 'react';
import { AnswerSlot } from './AnswerSlot';
import { AnswerStatus } from './AnswerStatus';
import type { BoardStage } from './BoardStage';
import type { TileActions } from './PoolTilePlace';
import places from './places.module.css';

interface AnswerRowProps extends Pick<TileActions, 'onTapSlot' | 'onDropTile'> {
  readonly stage: BoardStage;
  readonly draggable?: boolean;
  /** A CSS length; by default 62 design pixels. */
  readonly height?: string;
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
}

export function AnswerRow({
  stage,
  draggable = true,
  height,
  header,
  footer,
  onTapSlot,
  onDropTile,
}: AnswerRowProps) {
  const { slots } = stage.board;
  return (
    <section
      className={places.row}
      style={{ '--slots': slots.length, height } as CSSProperties}
      aria-label="Your answer"
    >
      <AnswerStatus stage={stage} />
      {header}
      <div className={places.slots}>
        {[...slots.keys()].map((slot) => (
          <AnswerSlot
            key={slot}
            stage={stage}
            slot={slot}
            draggable={draggable}
            onTapSlot={onTapSlot}
            onDropTile={onDropTile}
          />
        ))}
      </div>
      {footer}
    </section>
  );
}
