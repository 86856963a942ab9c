/** Returns `load` with a memory. After a failure the next call loads again. */
export function loadOnce<Keys extends readonly string[], Value>(
  load: (...keys: Keys) => Promise<Value>,
): (...keys: Keys) => Promise<Value> {
  const loaded = new Map<string, Promise<Value>>();
  return (...keys) => {
    const name = keys.join('/');
    const known = loaded.get(name);
    if (known) return known;
    const loading = load(...keys);
    loaded.set(name, loading);
    loading.catch(() => loaded.delete(name));
    return loading;
  };
}
