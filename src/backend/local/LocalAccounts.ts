import { BehaviorSubject } from 'rxjs';
import { type Accounts, type AccountUser, type ProviderCredential, signedOut } from '../Backend';
import type { ServerConnection } from '../connection/ServerConnection';
import { randomId, rulesVersion, type ServerMessage, type Welcome } from '../shared/protocol';
import { type KeyValueStorage, saveItem } from '../storage';
import { copySession, readSessionCopy, type Session } from './sessionCopy';

const storageKey = 'backend.session';
/**
 * The session of a player who has signed out offline. The server ends it after it has got the player's unsent writes.
 */
const leavingKey = 'backend.leaving';
const requestTimeout = 12_000;

/** Restores a session that the browser or the phone has deleted. Call before connecting. */
export async function recallSession(url: string, storage: KeyValueStorage): Promise<void> {
  if (storage.getItem(storageKey) || storage.getItem(leavingKey)) return;
  const copy = await readSessionCopy(url);
  if (copy) saveItem(storage, storageKey, copy);
}

/** The signed-in user, saved on the phone so that the game knows it before it is connected. */
export class LocalAccounts implements Accounts {
  readonly users: BehaviorSubject<AccountUser>;
  private session: Session | undefined;
  /**
   * The session that the server has for this connection. Still the old one while a sign-out waits for the connection.
   */
  private connectionSecret: string;

  constructor(
    private readonly url: string,
    private readonly connection: ServerConnection,
    private readonly storage: KeyValueStorage,
    /** Sends what other tabs couldn't send for this player. */
    private readonly sendUnsent: (uid: string) => void,
    private readonly onChange: () => void,
  ) {
    this.session = readSession(storage, storageKey);
    this.connectionSecret = (this.session ?? this.leaving)?.secret ?? '';
    this.users = new BehaviorSubject(this.session?.user ?? signedOut);
    globalThis.addEventListener?.('storage', this.followOtherTabs);
    // Each start renews the copy, since browsers delete it 400 days after it was stored.
    if (this.session) copySession(url, this.session);
  }

  close(): void {
    globalThis.removeEventListener?.('storage', this.followOtherTabs);
  }

  get currentUser(): AccountUser {
    return this.users.value;
  }

  /** Authenticates requests outside of the connection, such as uploads. */
  get secret(): string {
    return this.session?.secret ?? '';
  }

  greeting(): { session: string; version: number } {
    return { session: this.connectionSecret, version: rulesVersion };
  }

  /** Signs out if the server doesn't know the session any more. */
  greeted({ result, error }: ServerMessage): void {
    if (error) return;
    const { time: _, ...user } = result as Welcome;
    if (!this.session || this.session.secret !== this.connectionSecret) return;
    if (!user.uid) this.connectionSecret = '';
    this.keep(user.uid ? { ...this.session, user } : undefined);
  }

  signInAnonymously(): Promise<AccountUser> {
    return this.signIn('signInAnonymously', {});
  }

  async askProvider(provider: ProviderCredential['provider']): Promise<ProviderCredential | undefined> {
    const { askProvider } = await import('./askProvider');
    return askProvider(this.url, provider);
  }

  signInWithCredential(credential: ProviderCredential): Promise<AccountUser & { isNew: boolean }> {
    return this.signIn('signInWithCredential', { credential });
  }

  linkWithCredential(credential: ProviderCredential): Promise<AccountUser> {
    return this.change('linkWithCredential', { credential });
  }

  async friendIds(provider: ProviderCredential['provider']): Promise<readonly string[]> {
    return (await this.connection.request(
      'friendIds',
      { provider },
      { timeout: requestTimeout },
    )) as string[];
  }

  async updateDisplayName(name: string): Promise<void> {
    await this.change('updateDisplayName', { name });
  }

  /** The player whose unsent writes this run of the game resumes. */
  get lastUid(): string {
    return (this.session ?? this.leaving)?.user.uid ?? '';
  }

  /** Takes effect at once. The server ends the session as soon as there is a connection. */
  async signOut(): Promise<void> {
    if (!this.session) return;
    saveItem(this.storage, leavingKey, JSON.stringify(this.session));
    // Other tabs give it up when they hear of this, and a guest would never be back to send it.
    this.sendUnsent(this.session.user.uid);
    const answer = this.endSession(this.session);
    this.keep(undefined);
    this.onChange();
    if (this.connection.connected.value) await answer;
    else answer.catch(() => {});
  }

  /** Repeats a sign-out that couldn't be sent. */
  finishSignOut(): void {
    const { leaving } = this;
    if (leaving && leaving.secret !== this.session?.secret) this.endSession(leaving).catch(() => {});
  }

  private get leaving(): Session | undefined {
    return readSession(this.storage, leavingKey);
  }

  /** The request names the session: another player may have signed in by the time it arrives. */
  private async endSession({ secret: session }: Session): Promise<void> {
    const settled = () => {
      if (this.connectionSecret === session) this.connectionSecret = '';
    };
    await this.connection.request('signOut', { session }, { settled });
    this.storage.removeItem(leavingKey);
  }

  private async signIn<User extends AccountUser>(op: string, args: Record<string, unknown>): Promise<User> {
    const secret = randomId(43);
    const user = (await this.connection.request(
      op,
      { ...args, session: secret },
      { timeout: requestTimeout },
    )) as User;
    this.connectionSecret = secret;
    const { isNew: _isNew, ...account } = user as AccountUser & { isNew?: boolean };
    this.keep({ secret, user: account });
    this.onChange();
    return user;
  }

  /**
   * Once the request is sent it may take effect, so after the timeout this still waits for the backend's response.
   */
  private async change(op: string, args: Record<string, unknown>): Promise<AccountUser> {
    const signal = AbortSignal.timeout(requestTimeout);
    const request = { ...args, player: this.currentUser.uid };
    const user = (await this.connection.request(op, request, { signal })) as AccountUser;
    if (this.session?.user.uid === user.uid) this.keep({ ...this.session, user });
    return user;
  }

  /** Signs in and out in all tabs together. Otherwise one tab would overwrite the guest session of another. */
  private readonly followOtherTabs = ({ key }: { key: string | null }): void => {
    const session = readSession(this.storage, storageKey);
    if (key !== storageKey || session?.secret === this.session?.secret) return;
    // The previous player's writes must not be sent in the next one's name. They wait until that player is back.
    if (this.session?.user.uid !== session?.user.uid) this.connection.giveUpAll('Somebody else is signed in');
    this.connectionSecret = session?.secret ?? '';
    // Answers on their way are about the previous session.
    this.connection.restart();
    // Saved already. Tabs that save what they hear could answer each other for ever.
    this.use(session);
    // This tab may just have given up signing somebody out.
    if (session) this.finishSignOut();
  };

  /** Signs in or out here, and saves that for the next start and for other tabs. */
  private keep(session: Session | undefined): void {
    if (session?.secret !== this.session?.secret) copySession(this.url, session);
    if (!session) this.storage.removeItem(storageKey);
    // Otherwise another tab has signed out, and this one is about to hear it.
    else if (session.secret !== this.leaving?.secret)
      saveItem(this.storage, storageKey, JSON.stringify(session));
    this.use(session);
  }

  private use(session: Session | undefined): void {
    this.session = session;
    const user = session?.user ?? signedOut;
    if (JSON.stringify(user) !== JSON.stringify(this.users.value)) this.users.next(user);
  }
}

function readSession(storage: KeyValueStorage, key: string): Session | undefined {
  try {
    const session = JSON.parse(storage.getItem(key) ?? 'null') as Session | null;
    return session?.secret && session.user?.uid ? session : undefined;
  } catch {
    return undefined;
  }
}
