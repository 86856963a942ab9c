import type { Release } from '../../state/Disposer';
import { delayed } from '../../state/waits';
import type { Changes, ErrorText, HostedResponse, ServerMessage } from '../shared/protocol';

/** Milliseconds. */
const longestHold = 2000;

/** Combines all updates that arrive at once, so that no screen shows a half-updated state. */
export class ServerMessageBatch {
  private documents: Array<Changes['documents'][number]> = [];
  private queries: Array<Changes['queries'][number]> = [];
  private refused: Array<readonly [watch: number, error: ErrorText]> = [];
  private answers: HostedResponse[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly holds = new Set<Release>();
  private cancelEnd: Release | undefined;

  constructor(private readonly pass: (message: ServerMessage) => void) {}

  addDocument(document: Changes['documents'][number]): void {
    this.documents.push(document);
    this.soon();
  }

  addResult(watch: number, ids: readonly string[]): void {
    this.queries.push([watch, { all: ids }]);
    this.soon();
  }

  addRefusal(watch: number, error: ErrorText): void {
    this.refused.push([watch, error]);
    this.soon();
  }

  addAnswer(answer: HostedResponse): void {
    this.answers.push(answer);
    this.soon();
  }

  /**
   * Keeps all updates back until the returned function is called, but not longer than `longestHold`. Several holds that
   * overlap count as one, or a player who writes again and again on a slow network would see nothing new.
   */
  hold(): Release {
    this.cancelEnd ??= delayed(longestHold, () => this.passAll());
    const release = () => {
      if (this.holds.delete(release)) this.soon();
    };
    this.holds.add(release);
    return release;
  }

  close(): void {
    this.holds.clear();
    this.cancelEnd?.();
    clearTimeout(this.timer);
  }

  /** The timeout runs after the project's client has called all its listeners. */
  private soon(): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      if (this.holds.size === 0) this.passAll();
    });
  }

  private passAll(): void {
    this.holds.clear();
    this.cancelEnd?.();
    this.cancelEnd = undefined;
    const { documents, queries, refused, answers } = this;
    [this.documents, this.queries, this.refused, this.answers] = [[], [], [], []];
    for (const answer of answers) this.pass({ ...answer, isPart: true });
    this.pass({ changes: { documents, queries, refused } });
  }
}
