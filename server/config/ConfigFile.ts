import { existsSync, readFileSync, unwatchFile, watchFile } from 'node:fs';

export type ConfigValues = Readonly<Record<string, string>>;

/** Settings that an operator changes while people play: `config.json` in the data folder, a map of values. */
export class ConfigFile {
  private current: ConfigValues = {};

  constructor(
    private readonly path: string | undefined,
    private readonly onChange: (keys: string[]) => void,
  ) {
    if (!path) return;
    this.read();
    watchFile(path, { interval: 500 }, () => this.read());
  }

  get values(): ConfigValues {
    return this.current;
  }

  set(values: Readonly<Record<string, unknown>>): void {
    const next = Object.fromEntries(Object.entries(values).map(([key, value]) => [key, toText(value)]));
    const keys = new Set([...Object.keys(this.current), ...Object.keys(next)]);
    const changed = [...keys].filter((key) => this.current[key] !== next[key]);
    this.current = next;
    if (changed.length > 0) this.onChange(changed);
  }

  close(): void {
    if (this.path) unwatchFile(this.path);
  }

  /** A file with a slip in it leaves the last good values standing. */
  private read(): void {
    if (!this.path) return;
    try {
      this.set(existsSync(this.path) ? JSON.parse(readFileSync(this.path, 'utf8')) : {});
    } catch (error) {
      console.error(`Unreadable settings in ${this.path}`, error);
    }
  }
}

const toText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
