import { randomId } from '../../src/backend/shared/protocol';
import { Timestamp } from '../../src/backend/Timestamp';
import { hour } from '../../src/state/durations';
import { SignedTexts } from '../accounts/SignedTexts';
import type { OpenCommit } from '../documents/Commits';
import type { FunctionScope } from '../functions/Functions';
import type { DeferredLookups } from './DeferredLookups';
import type { AccountCopy, Project } from './Project';

const proofLifetime = 2 * hour;

/** Documents at this path mark players whose account was deleted. */
export const deletedAccountPath = (playerId: string) => ['farewells', playerId];
const deletedAccountSeconds = 24 * 60 * 60;

/** Lists all files, with their owner and the key that opens them. */
const fileList = ['files'];
export const fileEntry = (path: string) => [...fileList, encodeURIComponent(path)];

/** Starts work outside of the open transaction. */
export interface Starter {
  begin(work: () => Promise<void>): void;
  afterwards: FunctionScope['afterwards'];
}

/**
 * Returns the services that functions use besides documents. Their changes take effect only after the commit is
 * stored.
 */
export function functionScopeFor(
  commit: OpenCommit,
  lookups: DeferredLookups,
  project: Project,
  { begin, afterwards }: Starter,
): Omit<FunctionScope, 'documents'> {
  const later = (work: () => Promise<void>) => commit.after(() => begin(work));
  const filesOf = (playerId: string, limit?: number) =>
    commit.query({ collection: fileList, where: [{ field: ['player'], is: '==', value: playerId }], limit });
  const remove = (path: string) => {
    commit.delete(fileEntry(path));
    later(() => project.removeFile(path));
  };
  return {
    accounts: {
      get proofs() {
        return new SignedTexts<{ playerId: string }>(
          secretIn(commit),
          () => commit.now.toMillis(),
          proofLifetime,
        );
      },
      playersOf: (provider, subjects) =>
        lookups.look(`${provider} ${subjects.join(' ')}`, {}, () => project.playersOf(provider, subjects)),
      copyOf: (playerId) => {
        const unknown: AccountCopy = { uid: playerId, email: '', providerId: '', identities: [] };
        return lookups.look(`account ${playerId}`, unknown, () => project.copyOf(playerId));
      },
      forget: (playerId) => {
        const until = new Timestamp(commit.now.seconds + deletedAccountSeconds);
        commit.set(deletedAccountPath(playerId), { until });
        later(() => project.deleteAccount(playerId));
      },
    },
    files: {
      copyOf: (playerId) =>
        filesOf(playerId).map(({ data }) => {
          const path = String(data.path);
          return { path, address: project.addressOf(path, String(data.key)) };
        }),
      forget: (playerId, most, isNeeded) => {
        const files = filesOf(playerId, most);
        for (const { path, data } of files) {
          if (isNeeded(String(data.path))) commit.update(path, [[['player'], '']]);
          else remove(String(data.path));
        }
        return files.length > 0;
      },
      remove,
    },
    // The game's events go to the project's own analytics.
    events: { copyOf: () => [], forget: () => {} },
    notify: (playerId, message) => begin(() => project.notify(playerId, message)),
    publish: (values) => begin(() => project.publish(values)),
    dismiss: (playerId) => begin(() => project.dismiss(playerId)),
    afterwards,
  };
}

/** Returns the key that signs this project's own texts. */
function secretIn(commit: OpenCommit): string {
  const path = ['secrets', 'proofs'];
  const known = commit.get(path)?.text;
  if (typeof known === 'string') return known;
  const text = randomId(40);
  commit.set(path, { text });
  return text;
}
