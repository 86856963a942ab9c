import { distinctUntilChanged, map, pairwise } from 'rxjs';
import { delayMilliseconds } from '../../state/waits';
import type { Accounts, Functions } from '../Backend';
import type { Documents } from '../Documents';
import { Line } from '../line/Line';
import { LineDocuments } from '../line/LineDocuments';
import { lineFunctions } from '../line/lineFunctions';
import { Outbox } from '../line/Outbox';
import type { KeyValueStorage } from '../storage';
import { type HostedPlace, HostedSocket } from './HostedSocket';

/** What was written last still counts when a player signs out, even if it has to be sent twice. */
const lastWords = 5000;

export interface HostedLineOptions extends Omit<HostedPlace, 'playerId' | 'isLeftOver'> {
  readonly accounts: Pick<Accounts, 'currentUser' | 'users'>;
  /** Where writes wait that are not answered yet. */
  readonly storage: KeyValueStorage;
}

export interface HostedLine {
  readonly documents: Documents;
  readonly functions: Functions;
  /** Waits a moment for what is not stored yet. */
  settled(): Promise<void>;
  close(): void;
}

/** The game's line as with the local backend: own writes show at once, and outlive a lost line and a closed game. */
export function openHostedLine({ accounts, storage, ...place }: HostedLineOptions): HostedLine {
  const playerId = () => accounts.currentUser.uid;
  const outbox = new Outbox(storage);
  const leftOver = new Set<string>();
  const isLeftOver = (id: string) => leftOver.has(id);
  const line: Line = new Line(
    () => new HostedSocket({ ...place, playerId, isLeftOver }),
    {
      greeting: () => ({}),
      greeted: () => {},
      reopened: () => documents.reopen(),
      changed: (changes) => documents.take(changes),
      flush: () => documents.tell(),
      message: () => {},
    },
    outbox,
  );
  const documents = new LineDocuments(line, playerId);
  const uids = accounts.users.pipe(
    map(({ uid }) => uid),
    distinctUntilChanged(),
    pairwise(),
  );
  const resume = () => {
    const letters = outbox.open(playerId());
    for (const { id } of letters) leftOver.add(id);
    documents.resume(letters);
  };
  // Nothing of the former player is done in the name of the next one: it waits until they are back.
  const following = uids.subscribe(([former]) => {
    if (former) line.giveUpAll('Somebody else is signed in');
    documents.reopen();
    resume();
  });
  resume();
  line.open();
  return {
    documents,
    functions: lineFunctions(line),
    settled: async () => {
      const end = performance.now() + lastWords;
      const isWaiting = () => line.connected.value && outbox.open(playerId()).length > 0;
      while (isWaiting() && performance.now() < end) await delayMilliseconds(100);
    },
    close: () => {
      following.unsubscribe();
      line.close();
    },
  };
}
