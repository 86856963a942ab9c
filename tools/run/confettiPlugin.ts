import type { Plugin } from 'vite';

/**
 * Makes the confetti's worker ask each canvas only once for its context. Firefox refuses it the second time, and the
 * confetti would neither fall nor end.
 */
export function confettiPlugin(): Plugin {
  return {
    name: 'confetti',
    transform: {
      filter: { id: /canvas-confetti/ },
      handler(code) {
        const kept = code.replace(
          'context = canvas.getContext(',
          'context = canvas.kept ||= canvas.getContext(',
        );
        if (kept === code)
          throw new Error('The library for confetti has changed: see why it is adapted here');
        return kept;
      },
    },
  };
}
