/**
 * Lets synchronous functions use data that can only be read asynchronously. A read that isn't cached returns an empty
 * value. After the run all of these are fetched at once, and the function runs again if one of them had a value.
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

  /** Fetches what the last run asked for. Returns true if all of it was empty, so the result of the run is valid. */
  async settle(): Promise<boolean> {
    const open = [...this.open];
    this.open.clear();
    const answers = await Promise.all(open.map(([, find]) => find()));
    for (const [at, [key]] of open.entries()) this.known.set(key, answers[at]);
    return answers.every((answer) => answer === undefined || Object.keys(answer as object).length === 0);
  }
}
