/**
 * Functions never wait, but here everything that they ask takes its time. So they go on at once as if nothing were
 * found; afterwards all of it is looked up together, and where there was something they begin anew.
 */
export class DeferredLookups {
  private readonly known = new Map<string, unknown>();
  private readonly open = new Map<string, () => Promise<unknown>>();

  look<Answer>(key: string, nothing: Answer, find: () => Promise<Answer>): Answer {
    if (this.known.has(key)) return this.known.get(key) as Answer;
    this.open.set(key, find);
    return nothing;
  }

  learn(key: string, answer: unknown): void {
    this.known.set(key, answer);
  }

  /** Whether there was nothing indeed. */
  async settle(): Promise<boolean> {
    const open = [...this.open];
    this.open.clear();
    const answers = await Promise.all(open.map(([, find]) => find()));
    for (const [at, [key]] of open.entries()) this.known.set(key, answers[at]);
    return answers.every((answer) => answer === undefined || Object.keys(answer as object).length === 0);
  }
}
