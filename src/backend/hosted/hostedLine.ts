import { distinctUntilChanged, map, pairwise } from 'rxjs';
import type { Accounts, Functions } from '../Backend';
import type { Documents } from '../Documents';
import { Line } from '../line/Line';
import { LineDocuments } from '../line/LineDocuments';
import { lineFunctions } from '../line/lineFunctions';
import { Outbox } from '../line/Outbox';
import type { KeyValueStorage } from '../storage';
import { type HostedPlace, HostedSocket } from './HostedSocket';
import { signedOut } from './hostedError';

/** What was written last still counts when a player signs out. */
const lastWords = 3000;

export interface HostedLineOptions extends Omit<HostedPlace, 'playerId'> {
  readonly accounts: Pick<Accounts, 'currentUser' | 'users'>;
  /** Where writes wait that are not answered yet. */
  readonly storage: KeyValueStorage;
}

export interface HostedLine {
  readonly documents: Documents;
  readonly functions: Functions;
  /** Waits a moment for what is on its way. */
  settled(): Promise<void>;
  close(): void;
}

/** The game's line as with the local backend: own writes show at once, and outlive a lost line and a closed game. */
export function openHostedLine({ accounts, storage, ...place }: HostedLineOptions): HostedLine {
  const playerId = () => accounts.currentUser.uid;
  const outbox = new Outbox(storage);
  let socket: HostedSocket | undefined;
  const line: Line = new Line(
    () => {
      socket = new HostedSocket({ ...place, playerId });
      return socket;
    },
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
  // Nothing of the former player stays, or is done in the name of the next one.
  const following = uids.subscribe(([former]) => {
    if (former) line.refuseAll(signedOut());
    documents.reopen();
  });
  documents.resume(outbox.open(playerId()));
  line.open();
  return {
    documents,
    functions: lineFunctions(line),
    settled: async () => {
      const enough = new Promise<void>((resolve) => setTimeout(resolve, lastWords));
      await Promise.race([socket?.settled(), enough]);
    },
    close: () => {
      following.unsubscribe();
      line.close();
    },
  };
}
