import { useLayoutEffect, useRef } from 'react';
import { delayMilliseconds } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { prefersReducedMotion } from '../ui/motion/prefersReducedMotion';
import { openOverlay } from '../ui/overlays/overlays';
import { useClose, useCloseAnd } from '../ui/overlays/useClose';
import { type Reaction, reactionPicture, reactions } from '../ui/pictures/reactionPicture';
import { playSound } from '../ui/playSound';
import { scaleToScreen, screenMetrics } from '../ui/units';
import styles from './MessageFocus.module.css';

interface MessageFocusProps {
  /** The message's element, of which a copy is shown at the same position. */
  readonly bubble: HTMLElement;
  readonly isOwn: boolean;
  /** The player's current reaction. */
  readonly current: string | undefined;
  readonly onReact: (reaction: Reaction) => void;
  readonly onReply?: () => void;
}

/** Blurs everything except one message and offers reactions to it. */
export function showMessageFocus(props: MessageFocusProps): void {
  openOverlay(<MessageFocus {...props} />, { transition: 'fade' });
}

/** Height of the reactions above the message, in screen pixels. */
const choiceAbove = 75;
const flightTime = 800;

function MessageFocus({ bubble, isOwn, current, onReact, onReply }: MessageFocusProps) {
  const close = useClose();
  const closeAnd = useCloseAnd();
  const stage = useRef<HTMLDivElement>(null);
  const place = useRef<HTMLDivElement>(null);
  const choice = useRef<HTMLFieldSetElement>(null);

  useLayoutEffect(() => {
    const page = stage.current!.getBoundingClientRect();
    const { left, top, width, height } = bubble.getBoundingClientRect();
    const lowest = page.height - screenMetrics().bottom - scaleToScreen(onReply ? 70 : 20) - height;
    const highest = screenMetrics().top + choiceAbove + 10;
    const at = Math.max(Math.min(top - page.top, lowest), highest);
    Object.assign(place.current!.style, {
      left: `${left - page.left}px`,
      top: `${at}px`,
      width: `${width}px`,
    });
    const copy = bubble.cloneNode(true) as HTMLElement;
    copy.style.width = '100%';
    copy.inert = true;
    place.current!.prepend(copy);
    return () => copy.remove();
  }, [bubble, onReply]);

  const choose = async (reaction: Reaction) => {
    onReact(reaction);
    if (reaction !== current && !prefersReducedMotion()) await fly(reaction, choice.current!, place.current!);
    if (reaction !== current) playSound('audio/in_game_notification.mp3', -1);
    close();
  };

  const reply = () => {
    // The list moves up for the reply, so the copy would fade away beside the message.
    place.current!.hidden = true;
    onReply?.();
  };

  return (
    <div ref={stage} className={styles.focus}>
      <button type="button" className={styles.veil} aria-label="Close" onClick={() => close()} />
      <div ref={place} className={styles.place} data-own={isOwn || undefined}>
        <fieldset ref={choice} className={styles.choice}>
          <legend data-only-heard>React</legend>
          {reactions.map((reaction) => (
            <SoundButton
              key={reaction}
              label={reaction}
              pressed={reaction === current}
              className={styles.reaction}
              onTap={() => choose(reaction)}
            >
              <img src={reactionPicture(reaction)} alt="" data-reaction={reaction} />
            </SoundButton>
          ))}
        </fieldset>
        {onReply && (
          <SoundButton className={styles.reply} onTap={closeAnd(reply)}>
            Reply
          </SoundButton>
        )}
      </div>
    </div>
  );
}

/** Moves the chosen reaction into the message, followed by three fading copies. */
async function fly(reaction: Reaction, choice: HTMLElement, place: HTMLElement): Promise<void> {
  const from = choice.querySelector<HTMLElement>(`[data-reaction="${reaction}"]`)!.getBoundingClientRect();
  const message = place.firstElementChild!.getBoundingClientRect();
  const way = {
    x: message.left + message.width * 0.55 - 30 - from.left,
    y: message.bottom - 30 - from.top,
  };
  for (const ghost of [3, 2, 1, 0]) {
    const image = new Image();
    image.src = reactionPicture(reaction);
    image.className = styles.flying!;
    Object.assign(image.style, { left: `${from.left}px`, top: `${from.top}px`, width: `${from.width}px` });
    document.body.append(image);
    const opacity = 1 - ghost * 0.25;
    image
      .animate(
        [
          { transform: 'none', opacity },
          { transform: `translate(${way.x}px, ${way.y}px) scale(2)`, opacity: ghost ? 0 : 1 },
        ],
        { duration: flightTime - ghost * 60, delay: ghost * 60, easing: 'ease-in-out', fill: 'both' },
      )
      .finished.finally(() => image.remove());
  }
  await delayMilliseconds(flightTime);
}
