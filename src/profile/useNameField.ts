import { useEffect, useState } from 'react';
import { delayed } from '../state/waits';

interface NameField {
  readonly name: string;
  readonly setName: (name: string) => void;
  readonly error: string | undefined;
  /** Checks the current name at once, since the delayed check may not have run yet. Returns true if it is valid. */
  readonly isFine: () => boolean;
}

/**
 * A name in a form, checked `delay` milliseconds after the last letter. `errorOf` returns what is wrong with a name.
 */
export function useNameField(
  initial: string,
  errorOf: (name: string) => string | undefined,
  delay: number,
): NameField {
  const [name, setName] = useState(initial);
  const [error, setError] = useState<string>();
  useEffect(() => delayed(delay, () => setError(errorOf(name))), [name, errorOf, delay]);
  const isFine = () => {
    const found = errorOf(name);
    setError(found);
    return !found;
  };
  return { name, setName, error, isFine };
}
