export function delayMilliseconds(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

export function delaySeconds(seconds: number): Promise<void> {
  return delayMilliseconds(seconds * 1000);
}

/** Runs the action later; answers how to call it off. */
export function delayed(milliseconds: number, action: () => void): () => void {
  const timer = setTimeout(action, milliseconds);
  return () => clearTimeout(timer);
}
