import { useEffect, useState } from 'react';
import { delayed } from '../state/waits';

interface NameField {
  readonly name: string;
  readonly setName: (name: string) => void;
  readonly error: string | undefined;
  /** Checks what stands there now, for the last letters may have been typed a moment ago. */
  readonly isFine: () => boolean;
}

/** A name in a form, checked a little after the last letter. `errorOf` says what is wrong with one. */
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
