import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { drawingEnd } from '../../../data/groups/canvasRules';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { Entrance } from '../../../ui/motion/Entrance';
import { motions } from '../../../ui/motion/motions';
import { DrawingThumb } from '../../../ui/pictures/DrawingThumb';
import { type FramePlayer, FrameSequence } from '../../../ui/pictures/FrameSequence';
import { picture } from '../../../ui/pictures/picture';
import { ellipsize } from '../../../ui/text';
import { useCountdown } from '../../../ui/useCountdown';
import styles from './CanvasBody.module.css';
import { timeLeftText } from './canvasHints';
import type { CanvasStatus } from './canvasStatus';
import { VeiledDrawing } from './VeiledDrawing';

interface CanvasBodyProps {
  readonly slot: GroupSlot;
  readonly status: CanvasStatus;
  /** Name of the player whose turn it is on this canvas. */
  readonly name: string;
  /** Points for the first member to solve it. */
  readonly points: number;
  /** True while a hint covers the lower half. */
  readonly isCoached: boolean;
  /** True if the canvas was added while the page was open. */
  readonly isNew: boolean;
  readonly onSeen: () => void;
}

/** The content of a canvas. */
export function CanvasBody({ slot, status, name, points, isCoached, isNew, onSeen }: CanvasBodyProps) {
  const timeLeft = useCountdown(drawingEnd(slot), timeLeftText);
  switch (status) {
    case 'sent':
      return <DrawingThumb drawingKey={slot.turnDrawingKey} />;
    case 'guess':
      return (
        <>
          <VeiledDrawing drawingKey={slot.turnDrawingKey} />
          <Artist playerId={slot.turn} name={name} isOnPaper>
            Sent this drawing!
          </Artist>
          <span className={styles.ends}>
            <img src={picture('groups/chat_expired_img')} alt="" />
            in {timeLeft}
          </span>
          <span className={styles.prize} data-raised={isCoached || undefined}>
            <img src={picture('groups/group_points_icn')} alt="" />
            <span>Get {points} Points</span>
          </span>
        </>
      );
    case 'wait':
      return (
        <>
          <Artist playerId={slot.turn} name={name}>
            Drawing in progress
          </Artist>
          <svg className={styles.sketch} viewBox="0 0 332 345" aria-hidden="true">
            <path d="M84 262C60 220 74 150 130 128S256 122 262 190 214 286 150 270M104 104 120 92M250 110 262 122" />
          </svg>
          <img className={styles.lens} src={picture('groups/group_card_guess_icn')} alt="" />
        </>
      );
    default:
      return (
        <>
          {isNew ? <Welcome onSeen={onSeen} /> : <DrawHint />}
          {slot.type !== 'defaultSlot' && (
            <span className={styles.count}>
              <i style={{ maskImage: `url("${picture('groups/group_drawstate_icn')}")` }} />
              {slot.drawCount}/{slot.maxDrawings}
            </span>
          )}
        </>
      );
  }
}

const maxNameLength = 20;
/** Leaves room for the time beside it. */
const maxNameLengthOnPaper = 15;

interface ArtistProps {
  readonly playerId: string;
  readonly name: string;
  readonly isOnPaper?: boolean;
  readonly children: ReactNode;
}

function Artist({ playerId, name, isOnPaper, children }: ArtistProps) {
  return (
    <span className={styles.artist} data-paper={isOnPaper || undefined}>
      <PlayerPhoto playerId={playerId} size={40} />
      <span>
        <b data-one-line>{ellipsize(name, isOnPaper ? maxNameLengthOnPaper : maxNameLength)}</b>
        {children}
      </span>
    </span>
  );
}

/** A pencil with a short line, on a canvas where the player can draw. */
function DrawHint() {
  return (
    <>
      <svg className={styles.sketch} viewBox="0 0 332 345" aria-hidden="true">
        <path d="M70 205C92 168 112 232 136 196 146 181 152 190 156 186" />
      </svg>
      <img className={styles.pencil} src={picture('groups/group_card_draw_icn')} alt="" />
    </>
  );
}

const welcomeTime = 1500;

/** Celebrates a new canvas with confetti, then shows the pencil. */
function Welcome({ onSeen }: { readonly onSeen: () => void }) {
  const film = useRef<FramePlayer>(null);
  const end = useEffectEvent(onSeen);
  useEffect(() => {
    let isHere = true;
    const start = setTimeout(() => void film.current?.play().then(() => isHere && end()), 500);
    return () => {
      isHere = false;
      clearTimeout(start);
    };
  }, []);
  return (
    <>
      <FrameSequence
        ref={film}
        name="groups/buy_canvas/new_canvas_cele_"
        duration={welcomeTime - 500}
        className={styles.strips}
      />
      <Entrance motion={motions.fade} delay={700} duration={600} className={styles.middle}>
        <img src={picture('groups/group_card_draw_icn')} alt="" />
      </Entrance>
    </>
  );
}
