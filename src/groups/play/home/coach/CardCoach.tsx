import { type ReactNode, useEffect } from 'react';
import { delayed } from '../../../../state/waits';
import { Entrance } from '../../../../ui/motion/Entrance';
import { motions } from '../../../../ui/motion/motions';
import { type PictureName, picture } from '../../../../ui/pictures/picture';
import { playSound } from '../../../../ui/playSound';
import { ellipsize } from '../../../../ui/text';
import type { CanvasStatus } from '../canvasStatus';
import styles from './CardCoach.module.css';

interface CardCoachProps {
  readonly status: CanvasStatus;
  /** The previous status, if it has changed while the page was open. */
  readonly before: CanvasStatus | undefined;
  /** Name of the player whose turn it is on this canvas. */
  readonly name: string;
}

interface Advice {
  readonly figure: PictureName;
  readonly title: string;
  readonly text: ReactNode;
}

const maxNameLength = 14;

function adviceOn({ status, before, name }: CardCoachProps): Advice {
  const who = <b>{ellipsize(name, maxNameLength)}</b>;
  const wait = 'groups/group_ftue_wait';
  switch (status) {
    case 'draw':
      return {
        figure: 'groups/group_ftue_draw',
        title: 'Ready to draw?',
        text: 'Send a drawing to this group for your friends to guess!',
      };
    case 'sent':
      return {
        figure: 'groups/group_ftue_draw',
        title: 'You sent this drawing',
        text: 'Invite friends to the group and make them guess your drawing',
      };
    case 'guess':
      return {
        figure: 'groups/group_ftue_guess',
        title: 'Time to guess!',
        text: 'You have a new drawing to guess. Guess it before anyone else!',
      };
    case 'buy':
      return {
        figure: 'groups/group_ftue_welcome',
        title: 'Buy a canvas',
        text: 'Add a canvas to your group for 20 drawings & get a turn to draw',
      };
    default:
      if (before === 'draw') {
        return { figure: wait, title: 'Too Late!', text: <>{who} has picked up this canvas to draw.</> };
      }
      if (before === 'guess') {
        return {
          figure: wait,
          title: 'Too Late',
          text: <>{who} guessed the drawing first & gets to draw next</>,
        };
      }
      return {
        figure: wait,
        title: 'Wait a Moment!',
        text: 'Your friends are drawing! Wait for them to finish..',
      };
  }
}

/** Explains to new players what a tap on the canvas does. Doesn't block taps. */
export function CardCoach(props: CardCoachProps) {
  const { figure, title, text } = adviceOn(props);
  useEffect(() => delayed(300, () => playSound('audio/ftue_bubble_pops.mp3')), []);
  return (
    <Entrance motion={motions.rise} delay={0} duration={200} className={styles.coach}>
      <strong>{title}</strong>
      <span>{text}</span>
      <Entrance motion={motions.pop} delay={300} duration={150} className={styles.figure}>
        <img src={picture(figure)} alt="" />
      </Entrance>
    </Entrance>
  );
}
