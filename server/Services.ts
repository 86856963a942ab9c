import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Database } from 'better-sqlite3';
import { collections } from '../src/records/collections';
import type { Release } from '../src/state/Disposer';
import { hour } from '../src/state/durations';
import { Accounts } from './accounts/Accounts';
import { ProviderTokens } from './accounts/providerTokens';
import { SignedTexts } from './accounts/SignedTexts';
import { attempt } from './attempt';
import type { ClientConnection } from './ClientConnection';
import { ConfigFile } from './config/ConfigFile';
import { AccessRules, type RuleTable } from './documents/AccessRules';
import { Commits } from './documents/Commits';
import { DocumentStore, type StoredKinds } from './documents/DocumentStore';
import { LiveQueries } from './documents/LiveQueries';
import { rules as allRules } from './documents/rules';
import { EventLog } from './events/EventLog';
import { FileStore } from './files/FileStore';
import { topics as allTopics } from './functions';
import { type FunctionScope, Functions, type FunctionTopic, type Job } from './functions/Functions';
import { lockFolder } from './lockFolder';
import { migrateDatabase } from './migrations';
import { openDatabase } from './openDatabase';
import { PresenceNodes } from './presence/PresenceNodes';
import { RequestQueue } from './RequestQueue';
import { UnfinishedMessages } from './UnfinishedMessages';
import { WatchMemory } from './WatchMemory';

export interface ServiceOptions {
  /** Folder for all data. If missing, it is only kept in memory. */
  readonly dataDir?: string;
  readonly clock?: () => number;
  readonly kinds?: StoredKinds;
  readonly rules?: RuleTable;
  /** For tests: lets queries fail that read a whole collection, since they would get slower as it grows. */
  readonly refuseUnindexed?: boolean;
  readonly topics?: readonly FunctionTopic[];
  /** False if the stand-in for sign-in providers is off, where anyone may sign in as anyone. */
  readonly standIn?: boolean;
}

const month = 30 * 24 * hour;
/** Milliseconds after which a job lets players' requests go first. */
const jobTime = 50;

/** All services of the backend, without the network. */
export class Services {
  readonly database: Database;
  readonly rules: AccessRules;
  readonly store: DocumentStore;
  readonly commits: Commits;
  readonly live: LiveQueries;
  readonly accounts: Accounts;
  readonly providerTokens: ProviderTokens;
  readonly functions: Functions;
  readonly presence: PresenceNodes;
  readonly files: FileStore;
  readonly events: EventLog;
  readonly config: ConfigFile;
  readonly connections = new Set<ClientConnection>();
  readonly unfinished = new UnfinishedMessages();
  readonly queue = new RequestQueue(this.unfinished);
  readonly watchMemory = new WatchMemory();
  readonly hasStandIn: boolean;
  readonly clock: () => number;
  /** Timers by the name of what they run. */
  private readonly timers = new Map<string, NodeJS.Timeout>();
  /** Items of each job that have failed since it last caught up. */
  private readonly failed = new Map<string, Set<string>>();
  private readonly unlock: Release;

  constructor(options: ServiceOptions = {}) {
    const { dataDir, clock = Date.now } = options;
    this.clock = clock;
    if (dataDir) mkdirSync(dataDir, { recursive: true });
    this.unlock = dataDir ? lockFolder(dataDir) : () => {};
    this.database = openDatabase(dataDir);
    migrateDatabase(this.database);
    this.hasStandIn = options.standIn ?? true;
    this.rules = new AccessRules(options.rules ?? allRules);
    this.store = new DocumentStore(this.database, options.kinds ?? collections, options);
    const proofs = new SignedTexts<{ playerId: string }>(this.secret('proofs'), clock, 2 * hour);
    this.accounts = new Accounts(this.database, clock, proofs);
    this.providerTokens = new ProviderTokens(this.secret('providers'), clock);
    this.files = new FileStore(this.database);
    this.events = new EventLog(this.database);
    this.functions = new Functions(options.topics ?? allTopics, {
      accounts: this.accounts,
      files: this.files,
      events: this.events,
      notify: (playerId, message) => {
        for (const connection of this.connectionsOf(playerId)) connection.push(message);
      },
      publish: (values) => this.config.publish(values),
      dismiss: (playerId) => {
        for (const connection of this.connectionsOf(playerId)) connection.signOut();
        this.presence.forget(playerId);
        this.commits.forgetPlayer(playerId);
      },
      afterwards: (work) =>
        attempt('What follows from a write', () =>
          this.commits.run((commit) => work(this.functions.scope(commit))),
        ),
    });
    this.commits = new Commits(this.store, (change, commit) => this.functions.react(change, commit), clock);
    this.live = new LiveQueries(this.store, this.rules, this.watchMemory);
    this.commits.onCommit((changes) => this.live.publish(changes));
    this.presence = new PresenceNodes(this.database, this.commits, clock, this.watchMemory);
    this.config = new ConfigFile(dataDir && join(dataDir, 'config.json'), (keys) => {
      for (const connection of this.connections) connection.sendMessage({ configChanged: keys });
    });
    const forget = () => {
      attempt('Forgetting old requests', () => this.commits.forgetRequests(month));
      attempt('Forgetting old events', () => this.events.forgetBefore(clock() - month));
    };
    forget();
    this.timers.set('forget', setInterval(forget, hour));
    for (const job of this.functions.jobs) this.repeat(job);
  }

  /** Runs all jobs that prepare something for players. Call it before the first one connects. */
  runFirstJobs(): void {
    for (const job of this.functions.jobs) if (!job.due) this.runJob(job.name);
  }

  /**
   * Runs a job now: for all items that are due, or at most a few hundred of them. What fails runs again at the job's
   * next time, after everything else that is due. Stops after some `milliseconds`. Returns true if more may be due.
   */
  runJob(name: string, milliseconds = Number.POSITIVE_INFINITY): boolean {
    const job = this.functions.jobs.find((candidate) => candidate.name === name);
    if (!job) throw new Error(`No job ${name}`);
    const run = <Answer>(work: (scope: FunctionScope) => Answer) =>
      attempt(`The job ${name}`, () =>
        this.commits.run((commit) => ({ answer: work(this.functions.scope(commit)) })),
      );
    if (!job.due) return run((scope) => job.run(scope)) !== undefined;
    const failed = this.failed.get(name) ?? new Set();
    this.failed.set(name, failed);
    const due = run((scope) => job.due(scope, failed))?.answer ?? [];
    const ids = due.filter((id) => !failed.has(id));
    const end = performance.now() + milliseconds;
    for (const id of ids) {
      if (!run((scope) => job.run(scope, id))) failed.add(id);
      if (performance.now() > end) break;
    }
    if (ids.length === 0) failed.clear();
    return ids.length > 0;
  }

  /**
   * Runs a job regularly. As long as something is due, the next run follows at once, but it waits for its turn among
   * players' requests.
   */
  private repeat(job: Job, wait = job.everySeconds * 1000): void {
    const run = async () => {
      const isMore = await this.queue.run(
        ['jobs'],
        () => this.database.open && this.runJob(job.name, jobTime),
      );
      if (this.database.open) this.repeat(job, isMore && job.due ? 0 : undefined);
    };
    this.timers.set(job.name, setTimeout(run, wait));
  }

  close(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.config.close();
    this.database.close();
    this.unlock();
  }

  /** Ends a session on all its connections, so that a copy of it becomes useless. */
  signOut(session: string): void {
    if (!session) return;
    this.accounts.signOut(session);
    for (const connection of this.connections) {
      if (connection.session === session) connection.become('', '');
    }
  }

  private connectionsOf(playerId: string): ClientConnection[] {
    return [...this.connections].filter((connection) => connection.playerId === playerId);
  }

  /** Returns a secret key of this installation, and creates it on first use. */
  private secret(name: string): string {
    const key = `secret:${name}`;
    this.database
      .prepare('INSERT OR IGNORE INTO settings (name, value) VALUES (?, ?)')
      .run(key, randomBytes(32).toString('base64url'));
    const row = this.database.prepare('SELECT value FROM settings WHERE name = ?').get(key);
    return (row as { value: string }).value;
  }
}
