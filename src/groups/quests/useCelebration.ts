import { useEffect } from 'react';
import type { Tier } from '../../records/enumerations';
import { prepareConfetti, startConfetti } from '../../ui/motion/confetti';
import { useChoreography } from '../../ui/motion/useChoreography';
import { boxFilmOf } from '../../ui/pictures/mysteryBox';
import { preloadPictures } from '../../ui/pictures/picture';

const partyTime = 1200;

interface Celebration {
  /** "" where there is nothing to greet. */
  readonly goalId: string;
  /** Of the box that waits to be opened, if there is one. */
  readonly prize: Tier | undefined;
}

/** Greets a goal with its sounds, and with confetti when there is something to collect. */
export function useCelebration({ goalId, prize }: Celebration): void {
  useEffect(() => {
    if (!prize) return;
    void prepareConfetti();
    void preloadPictures([`films/${boxFilmOf(prize)}`, 'quest/reward_overlay_base', 'pencilo']);
  }, [prize]);
  useChoreography(async (scene) => {
    if (!goalId) return;
    scene.sound('audio/whoosh.mp3');
    if (!prize) return;
    await scene.wait(800);
    scene.sound('audio/big_celebration.mp3', -1);
    scene.own(startConfetti(partyTime));
  }, `${goalId} ${prize}`);
}
