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

  /** Keeps all updates back until the returned function is called, but not longer than `longestHold`. */
  hold(): Release {
    const release = () => {
      cancel();
      if (this.holds.delete(release)) this.soon();
    };
    const cancel = delayed(longestHold, release);
    this.holds.add(release);
    return release;
  }

  close(): void {
    this.holds.clear();
    clearTimeout(this.timer);
  }

  /** The timeout runs after the project's client has called all its listeners. */
  private soon(): void {
    this.timer ??= setTimeout(() => {
      this.timer = undefined;
      if (this.holds.size > 0) return;
      const { documents, queries, refused, answers } = this;
      [this.documents, this.queries, this.refused, this.answers] = [[], [], [], []];
      for (const answer of answers) this.pass({ ...answer, isPart: true });
      this.pass({ changes: { documents, queries, refused } });
    });
  }
}
