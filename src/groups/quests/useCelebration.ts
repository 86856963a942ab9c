import { startConfetti } from '../../ui/motion/confetti';
import { useChoreography } from '../../ui/motion/useChoreography';

const partyTime = 1200;

/** Greets a goal with its sounds, and with confetti when there is something to collect. */
export function useCelebration(goalId: string, isClaimable: boolean): void {
  useChoreography(async (scene) => {
    if (!goalId) return;
    scene.sound('audio/whoosh.mp3');
    if (!isClaimable) return;
    await scene.wait(800);
    scene.sound('audio/big_celebration.mp3', -1);
    scene.own(startConfetti(partyTime));
  }, `${goalId} ${isClaimable}`);
}
