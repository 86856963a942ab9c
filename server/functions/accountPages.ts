import { toText } from '../../src/backend/shared/values';
import { documentPath } from '../../src/records/documentPath';
import { escapeHtml, page } from '../page';
import { askForDeletion, deletionTime, withdrawDeletion } from './deleteAccounts';
import type { FunctionTopic, PageRequest, PageResponse } from './Functions';

/** Pages on which players request a copy of their data or the deletion of their account. */

const playerOf = ({ accounts, query }: PageRequest) => accounts.proofs.read(query.get('t') ?? '')?.playerId;

function requestPage(request: PageRequest): PageResponse {
  const playerId = playerOf(request);
  if (!playerId) return expired;
  const isDeletion = request.query.get('action') === 'del';
  return { body: isDeletion ? deletion(request, playerId) : copyOffer(request) };
}

const expired: PageResponse = {
  status: 403,
  body: page('This page has expired', '<p>Close it and open it again from the game.</p>'),
};

function copyOffer({ query }: PageRequest): string {
  const address = `data_copy?${new URLSearchParams({ t: query.get('t') ?? '' })}`;
  return page(
    'Your data',
    `<p>Here is a copy of everything that is stored about you: your account, your profile, progress and coins, your
    games, drawings, guesses and messages, your reports, and what the game has noted about how you play.</p>
    <p><a class="button" href="${escapeHtml(address)}" download="scrawlix-me-data.json">Download</a></p>`,
  );
}

/** Asks for the deletion or withdraws it. */
function deletion({ documents, method, form }: PageRequest, playerId: string): string {
  const request = documentPath('deletion_requests', playerId);
  const isAsked = documents.get(request) !== undefined;
  const isBegun = deletionTime(documents.get(request)?.askedAt).compare(documents.now) <= 0;
  if (method === 'POST' && documents.get(documentPath('users', playerId))) {
    if (form.get('answer') === 'delete' && !isAsked) askForDeletion(documents, playerId);
    else if (form.get('answer') === 'keep' && isAsked && !isBegun) withdrawDeletion(documents, playerId);
  }
  const asked = documents.get(request);
  if (!asked) {
    return page(
      'Delete your account?',
      `<p>Your profile, progress, coins and drawings will be lost forever, and your games will end for your friends
      too. What you have drawn for a group stays there, without your name.</p>
      <form method="post"><button class="harmful" name="answer" value="delete">Delete my account</button></form>`,
    );
  }
  const end = deletionTime(asked.askedAt);
  if (end.compare(documents.now) <= 0) {
    return page('Your account is being deleted', '<p>In a few minutes it will be gone.</p>');
  }
  const day = new Date(end.toMillis()).toLocaleDateString('en', { dateStyle: 'long', timeZone: 'UTC' });
  return page(
    'Your account will be deleted',
    `<p>This will happen on ${day}. Until then, nobody can find you in the game, and you can still change your mind.</p>
    <form method="post"><button name="answer" value="keep">Keep my account</button></form>`,
  );
}

/**
 * Numbers of documents and events in one part of the copy. A document may have a megabyte, an event a fiftieth of
 * that.
 */
const maxDocuments = 20;
const maxEvents = 200;

/** Some entries of a list or map as text. `last` is the key of the last one; undefined at the end. */
interface Piece {
  readonly entries: readonly string[];
  readonly last?: string | number;
}

function nextEvents({ events }: PageRequest, playerId: string, after: string): Piece {
  const found = events.copyOf(playerId, maxEvents, Number(after));
  return { entries: found.map(([, event]) => toText(event)), last: found.at(-1)?.[0] };
}

function nextDocuments({ documents }: PageRequest, playerId: string, after: string): Piece {
  const found = documents.ownedBy(playerId, maxDocuments, after ? after.split('/') : undefined);
  const entries = found.map(({ path, data }) => `${toText(path.join('/'))}:${toText(data)}`);
  return { entries, last: found.at(-1)?.path.join('/') };
}

/**
 * Returns a part of the copy. All parts together are one JSON text: the account and its files, then the events, then
 * the documents by path. `after` is the position of the previous part, e.g. "events:12" or "documents:users/x".
 */
function dataCopy(request: PageRequest): PageResponse {
  const playerId = playerOf(request);
  if (!playerId) return expired;
  const type = 'application/json';
  const place = request.query.get('after');
  if (!place) return { type, body: beginCopy(request, playerId), next: 'events:' };
  const isInEvents = place.startsWith('events:');
  const after = place.slice(place.indexOf(':') + 1);
  const { entries, last } = (isInEvents ? nextEvents : nextDocuments)(request, playerId, after);
  if (last !== undefined) {
    const next = `${isInEvents ? 'events' : 'documents'}:${last}`;
    return { type, body: `${after && ','}${entries.join(',')}`, next };
  }
  return isInEvents ? { type, body: '],"documents":{', next: 'documents:' } : { type, body: '}}' };
}

function beginCopy({ accounts, files }: PageRequest, playerId: string): string {
  const copies = { account: accounts.copyOf(playerId), files: files.copyOf(playerId) };
  return `${toText(copies).slice(0, -1)},"events":[`;
}

export const accountPages: FunctionTopic = {
  pages: { '/data/request': requestPage, '/data/data_copy': dataCopy },
};
