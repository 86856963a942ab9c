import { useEffect, useState } from 'react';
import { delayed } from './waits';

/** Returns true once the component has been on the page for this time. */
export function useTimePassed(milliseconds: number): boolean {
  const [hasPassed, setPassed] = useState(false);
  useEffect(() => delayed(milliseconds, () => setPassed(true)), [milliseconds]);
  return hasPassed;
}
