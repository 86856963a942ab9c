import { existsSync, readFileSync } from 'node:fs';

export type ConfigValues = Readonly<Record<string, string>>;

/** Settings that an operator changes while people play: `config.json` in the data folder, a map of values. */
export class ConfigFile {
  private current: ConfigValues = {};
  private published: ConfigValues = {};
  private text = '{}';
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly path: string | undefined,
    private readonly onChange: (keys: string[]) => void,
  ) {
    if (!path) return;
    this.read();
    // A watcher of the system can miss a change made while it starts; the file is small enough to read.
    this.timer = setInterval(() => this.read(), 500).unref();
  }

  get values(): ConfigValues {
    return { ...this.published, ...this.current };
  }

  set(values: Readonly<Record<string, unknown>>): void {
    this.change(() => {
      this.current = textsOf(values);
    });
  }

  /** What the backend itself has to say, such as which events there are. The operator's values go first. */
  publish(values: Readonly<Record<string, unknown>>): void {
    this.change(() => {
      this.published = { ...this.published, ...textsOf(values) };
    });
  }

  close(): void {
    clearInterval(this.timer);
  }

  private change(apply: () => void): void {
    const before = this.values;
    apply();
    const after = this.values;
    const changed = Object.keys({ ...before, ...after }).filter((key) => before[key] !== after[key]);
    if (changed.length > 0) this.onChange(changed);
  }

  /** A file with a slip in it leaves the last good values standing. */
  private read(): void {
    if (!this.path) return;
    try {
      const text = existsSync(this.path) ? readFileSync(this.path, 'utf8') : '{}';
      if (text === this.text) return;
      this.text = text;
      this.set(JSON.parse(text));
    } catch (error) {
      console.error(`Unreadable settings in ${this.path}`, error);
    }
  }
}

const textsOf = (values: Readonly<Record<string, unknown>>): ConfigValues =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, toText(value)]));

const toText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
