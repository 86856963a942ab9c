import { startTransition, useEffect, useState } from 'react';

/**
 * Renders a component in several steps: returns the first one at first, and each next one as soon as the one before is
 * in the page. React prepares all but the first in short pieces, which hold up neither frames nor taps.
 */
export function useSteps<Step>(steps: readonly [Step, ...Step[]]): Step {
  const [place, setPlace] = useState(0);
  const isLast = place === steps.length - 1;
  useEffect(() => {
    if (!isLast) startTransition(() => setPlace(place + 1));
  }, [place, isLast]);
  return steps[place] as Step;
}
