import { createHash } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { type AccountUser, type ProviderId, signedOut } from '../../src/backend/Backend';
import { BackendError } from '../../src/backend/BackendError';
import { randomId } from '../../src/backend/shared/protocol';
import type { ProviderIdentity } from './providerTokens';
import type { SignedTexts } from './SignedTexts';

interface AccountRow {
  id: string;
  provider: ProviderId;
  email: string;
  name: string | null;
  photo: string | null;
}

/**
 * Accounts and sessions. Clients generate the secret of their session themselves, so that signing in again after a
 * lost response finds the same session and doesn't create a second account. Only a hash of the secret is stored.
 */
export class Accounts {
  private readonly statements;

  constructor(
    private readonly database: Database,
    private readonly clock: () => number,
    /** Tokens that identify the player on the account pages. */
    readonly proofs: SignedTexts<{ playerId: string }>,
  ) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS accounts (
        id TEXT PRIMARY KEY, provider TEXT NOT NULL, email TEXT NOT NULL, name TEXT, photo TEXT, at INTEGER NOT NULL
      );
      CREATE TABLE IF NOT EXISTS identities (
        provider TEXT NOT NULL, subject TEXT NOT NULL, account TEXT NOT NULL, name TEXT NOT NULL,
        friends TEXT NOT NULL,
        PRIMARY KEY (provider, subject)
      );
      CREATE TABLE IF NOT EXISTS sessions (
        digest TEXT PRIMARY KEY, account TEXT NOT NULL, is_new INTEGER NOT NULL, at INTEGER NOT NULL
      );
      CREATE INDEX IF NOT EXISTS identities_by_account ON identities (account);
      CREATE INDEX IF NOT EXISTS sessions_by_account ON sessions (account);
    `);
    this.statements = {
      session: database.prepare<[string], AccountRow & { is_new: number }>(
        'SELECT accounts.*, is_new FROM sessions JOIN accounts ON accounts.id = account WHERE digest = ?',
      ),
      openSession: database.prepare('INSERT INTO sessions (digest, account, is_new, at) VALUES (?, ?, ?, ?)'),
      endSession: database.prepare('DELETE FROM sessions WHERE digest = ?'),
      account: database.prepare<[string], AccountRow>('SELECT * FROM accounts WHERE id = ?'),
      addAccount: database.prepare(
        'INSERT INTO accounts (id, provider, email, name, photo, at) VALUES (?, ?, ?, ?, ?, ?)',
      ),
      changeAccount: database.prepare(
        'UPDATE accounts SET provider = ?, email = ?, name = ?, photo = ? WHERE id = ?',
      ),
      identities: database.prepare<
        [string],
        { provider: string; subject: string; name: string; friends: string }
      >('SELECT provider, subject, name, friends FROM identities WHERE account = ?'),
      removeAccount: database.prepare('DELETE FROM accounts WHERE id = ?'),
      removeIdentities: database.prepare('DELETE FROM identities WHERE account = ?'),
      removeSessions: database.prepare('DELETE FROM sessions WHERE account = ?'),
      people: database.prepare<[string], { subject: string; account: string; name: string; friends: string }>(
        'SELECT * FROM identities WHERE provider = ? ORDER BY name',
      ),
      identity: database.prepare<[string, string], { account: string }>(
        'SELECT account FROM identities WHERE provider = ? AND subject = ?',
      ),
      keepIdentity: database.prepare(
        'INSERT OR REPLACE INTO identities (provider, subject, account, name, friends) VALUES (?, ?, ?, ?, ?)',
      ),
    };
  }

  userOf(session: string): AccountUser | undefined {
    const row = this.statements.session.get(digest(session));
    return row && toUser(row);
  }

  signInAsGuest(session: string): AccountUser {
    const known = this.userOf(session);
    if (known) return known;
    return this.database.transaction(() => {
      const id = this.addAccount('anonymous');
      this.openSession(session, id, true);
      return this.user(id);
    })();
  }

  signIn(session: string, identity: ProviderIdentity): AccountUser & { isNew: boolean } {
    const known = this.statements.session.get(digest(session));
    if (known) return { ...toUser(known), isNew: known.is_new === 1 };
    return this.database.transaction(() => {
      const owner = this.statements.identity.get(identity.provider, identity.subject)?.account;
      const id = owner ?? this.addAccount(identity.provider, identity);
      this.keepIdentity(identity, id);
      this.openSession(session, id, !owner);
      return { ...this.user(id), isNew: !owner };
    })();
  }

  /** Links a guest's account to a provider. The guest's progress stays. */
  link(playerId: string, identity: ProviderIdentity): AccountUser {
    return this.database.transaction(() => {
      const owner = this.statements.identity.get(identity.provider, identity.subject)?.account;
      if (owner && owner !== playerId) {
        throw new BackendError('already-exists', 'This identity belongs to another account already');
      }
      const user = this.user(playerId);
      this.keepIdentity(identity, playerId);
      this.statements.changeAccount.run(
        identity.provider,
        identity.email ?? user.email,
        user.displayName ?? identity.name,
        user.photo ?? identity.photo ?? null,
        playerId,
      );
      return this.user(playerId);
    })();
  }

  rename(playerId: string, name: string): AccountUser {
    const user = this.user(playerId);
    this.statements.changeAccount.run(user.providerId, user.email, name, user.photo ?? null, playerId);
    return this.user(playerId);
  }

  signOut(session: string): void {
    this.statements.endSession.run(digest(session));
  }

  copyOf(playerId: string) {
    const identities = this.statements.identities.all(playerId);
    return {
      ...this.user(playerId),
      identities: identities.map((identity) => ({ ...identity, friends: JSON.parse(identity.friends) })),
    };
  }

  /** Deletes the account. Signing in with the same provider later creates a new one. */
  forget(playerId: string): void {
    this.statements.removeSessions.run(playerId);
    this.statements.removeIdentities.run(playerId);
    this.statements.removeAccount.run(playerId);
  }

  /** Returns the ids of players by their ids at the provider, for those who have an account here. */
  playersOf(provider: ProviderId, subjects: readonly string[]): Readonly<Record<string, string>> {
    const found = subjects.map(
      (subject) => [subject, this.statements.identity.get(provider, subject)?.account] as const,
    );
    return Object.fromEntries(found.filter((entry): entry is [string, string] => entry[1] !== undefined));
  }

  /** Returns everybody who has signed in with the provider. */
  peopleOf(provider: string): Array<{ subject: string; name: string }> {
    return this.statements.people.all(provider).map(({ subject, name }) => ({ subject, name }));
  }

  /** Returns the player's friends, including those who have only named the player as theirs. */
  friendIds(playerId: string, provider: string): string[] {
    const people = this.statements.people.all(provider);
    const own = people.filter((person) => person.account === playerId);
    const named = own.flatMap((person) => JSON.parse(person.friends) as string[]);
    const naming = people.filter(({ friends }) =>
      (JSON.parse(friends) as string[]).some((friend) => own.some(({ subject }) => subject === friend)),
    );
    return [...new Set([...named, ...naming.map(({ subject }) => subject)])];
  }

  private user(id: string): AccountUser {
    const row = this.statements.account.get(id);
    return row ? toUser(row) : signedOut;
  }

  private addAccount(provider: ProviderId, identity?: ProviderIdentity): string {
    const id = randomId(28);
    const { email = '', name = null, photo = null } = identity ?? {};
    this.statements.addAccount.run(id, provider, email, name, photo, this.clock());
    return id;
  }

  private openSession(session: string, account: string, isNew: boolean): void {
    this.statements.openSession.run(digest(session), account, Number(isNew), this.clock());
  }

  private keepIdentity(identity: ProviderIdentity, account: string): void {
    const friends = JSON.stringify(identity.friends);
    this.statements.keepIdentity.run(identity.provider, identity.subject, account, identity.name, friends);
  }
}

function toUser(row: AccountRow): AccountUser {
  return {
    uid: row.id,
    email: row.email,
    providerId: row.provider,
    ...(row.name !== null && { displayName: row.name }),
    ...(row.photo !== null && { photo: row.photo }),
  };
}

const digest = (session: string) => createHash('sha256').update(session).digest('base64url');
