import { useEffect, useEffectEvent, useRef } from 'react';

/** Calls `onChange` after a render in which the value has changed, but not after the first one. */
export function useOnChange<Value>(value: Value, onChange: (value: Value, before: Value) => void): void {
  const before = useRef(value);
  const tell = useEffectEvent(onChange);
  useEffect(() => {
    if (Object.is(before.current, value)) return;
    const former = before.current;
    before.current = value;
    tell(value, former);
  }, [value]);
}
