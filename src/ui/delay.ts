export function delayMilliseconds(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

export function delaySeconds(seconds: number): Promise<void> {
  return delayMilliseconds(seconds * 1000);
}
