import { useEffect, useRef } from 'react';
import type { Tier } from '../../records/enumerations';
import { prepareConfetti, startConfetti } from '../../ui/motion/confetti';
import { useChoreography } from '../../ui/motion/useChoreography';
import { boxFilmOf } from '../../ui/pictures/mysteryBox';
import { preloadPictures } from '../../ui/pictures/picture';

/** Milliseconds until the celebration's sound reaches its climax. */
const climaxAfter = 700;
const partyTime = 1200;

interface Celebration {
  /** Empty if there is nothing to celebrate. */
  readonly goalId: string;
  /** The tier of the box that the player can open, if any. */
  readonly prize: Tier | undefined;
}

/** Plays a goal's opening sounds, with confetti if there is a reward to collect. */
export function useCelebration({ goalId, prize }: Celebration): void {
  const greeted = useRef('');
  useEffect(() => {
    if (!prize) return;
    void prepareConfetti();
    void preloadPictures([`films/${boxFilmOf(prize)}`, 'quest/reward_overlay_base', 'pencilo']);
  }, [prize]);
  useChoreography(async (scene) => {
    // A goal isn't greeted again when its reward was collected.
    if (!goalId || (!prize && greeted.current === goalId)) return;
    greeted.current = goalId;
    scene.sound('audio/whoosh.mp3');
    if (!prize) return;
    await scene.wait(800);
    scene.sound('audio/big_celebration.mp3', -1);
    await scene.wait(climaxAfter);
    scene.own(startConfetti(partyTime));
  }, `${goalId} ${prize}`);
}
