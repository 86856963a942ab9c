import { existsSync, readFileSync } from 'node:fs';

export type ConfigValues = Readonly<Record<string, string>>;

/**
 * Settings that an operator can change while the server runs: a map of values in `config.json` in the data folder.
 */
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
    // Polls the file, since a file watcher can miss a change while it starts.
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

  /** Sets values by the backend itself, such as the current events. The operator's values take precedence. */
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

  /** Reads the file. If it is invalid, the last valid values stay. */
  private read(): void {
    if (!this.path) return;
    try {
      const text = existsSync(this.path) ? readFileSync(this.path, 'utf8') : '{}';
      if (text === this.text) return;
      this.text = text;
      this.set(JSON.parse(text));
    } catch (error) {
      console.error(`The settings in "${this.path}" can’t be read, so the last ones stay. ${error}`);
    }
  }
}

const textsOf = (values: Readonly<Record<string, unknown>>): ConfigValues =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, toText(value)]));

const toText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
