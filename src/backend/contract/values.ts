/** Collects the values of a watch. */
export function values<Value>(): {
  seen: Value[];
  next(test: (value: Value) => boolean): Promise<Value>;
  push(value: Value): void;
} {
  const seen: Value[] = [];
  const waiting: Array<() => void> = [];
  return {
    seen,
    push: (value) => {
      seen.push(value);
      for (const check of waiting) check();
    },
    next: (test) =>
      new Promise((resolve) => {
        const check = () => {
          const found = seen.find(test);
          if (found !== undefined) resolve(found);
        };
        waiting.push(check);
        check();
      }),
  };
}
