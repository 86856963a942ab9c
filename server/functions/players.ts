import { BackendError } from '../../src/backend/BackendError';
import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { playerSearchShape, pushTokenShape } from '../../src/records/backendRecords';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { readInteger, readText, readTexts } from '../../src/records/fields';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { matchesShape } from '../documents/matchesShape';
import { isHiddenPlayer } from '../documents/rules/common';
import { argumentsOf, forJson, listResponse } from './callData';
import { countFor } from './countFor';
import type { Call, FunctionTopic, Reacting } from './Functions';
import { playTogether } from './playTogether';

const maxResults = 50;
/** Most players looked at in one step to recommend some. Each step takes twice as many as the one before. */
const maxStep = 300;

function presenceOf(documents: OpenCommit, playerId: string) {
  const presence = documents.get(documentPath('presence', playerId));
  const lastSeen = presence?.last_seen instanceof Timestamp ? presence.last_seen : new Timestamp(0);
  return {
    status: presence?.status ?? 'offline',
    last_seen: { _seconds: lastSeen.seconds, _nanoseconds: 0 },
  };
}

/** Returns what other players may see of a player. E-mail addresses never leave the backend. */
function entryOf(documents: OpenCommit, user: StoredMap, fbId?: string) {
  const { email: _, ...userData } = user;
  return { fbId, userData: forJson(userData), presence: presenceOf(documents, String(user.id)) };
}

const asMap = (value: StoredValue | undefined) => (value ?? {}) as StoredMap;

/** Names with the same letters are the same text, whether an accent was typed with its letter or after it. */
const searchable = (name: string): string => name.normalize().toLowerCase();

/** Stores the player's display name for the search. */
function listNewName({ path, before, after, documents }: Reacting<'users'>): void {
  if (before?.display_name === after?.display_name) return;
  const entry = documentPath('player_search', path[1]!);
  const name = searchable(String(after?.display_name ?? ''));
  if (name === '') documents.delete(entry);
  else documents.set(entry, playerSearchShape.write({ name }));
}

/** Finds players whose user name or display name starts with the text. */
function searchPlayers(call: Call): string {
  const { documents, playerId } = call;
  const { name, limit } = argumentsOf(call, (fields) => ({
    name: readText(fields, 'name').trim().slice(0, 28),
    limit: Math.min(Math.max(readInteger(fields, 'limit'), 1), maxResults),
  }));
  if (name === '') return listResponse([]);
  const text = searchable(name);
  const found = new Map<string, StoredMap | undefined>();
  // Earlier releases stored names as they were typed.
  for (const start of new Set([text, text.normalize('NFD')])) {
    const end = `${start}\uffff`;
    for (const { id, data } of documents.query({
      collection: collectionPath('users'),
      where: [where('users', 'name', '>=', start), where('users', 'name', '<', end)],
      orderBy: [{ field: ['name'] }],
      limit: limit + 1,
    })) {
      found.set(id, data);
    }
    for (const { id } of documents.query({
      collection: collectionPath('player_search'),
      where: [where('player_search', 'name', '>=', start), where('player_search', 'name', '<', end)],
      orderBy: [{ field: ['name'] }],
      limit: limit + 1,
    })) {
      if (!found.has(id)) found.set(id, documents.get(documentPath('users', id)));
    }
  }
  const players = [...found].flatMap(([id, user]) =>
    user && id !== playerId && !isHiddenPlayer(user) ? [user] : [],
  );
  return listResponse(players.slice(0, limit).map((user) => entryOf(documents, user)));
}

/**
 * Recommends friends first, then players who are online, then those who were online last. Looks for a game with each of
 * them, since this player may have thousands of others.
 */
function recommendedFriends(call: Call): string {
  const { accounts, documents, playerId } = call;
  const { fbFriends, excludes, count } = argumentsOf(call, (fields) => ({
    fbFriends: readTexts(fields, 'fbFriends').slice(0, 500),
    excludes: readTexts(fields, 'excludes').slice(0, 500),
    count: Math.min(Math.max(readInteger(fields, 'count'), 1), maxResults),
  }));
  const seen = new Set([playerId, ...excludes]);
  // Undefined for users that a hosted project hasn't read yet. They count, so that it doesn't read all others as well.
  const found: Array<StoredMap | undefined> = [];
  // Looks at more and more players, since the first ones may all be opponents already.
  const addFrom = (takeNext: (limit: number) => readonly string[]) => {
    for (let limit = 2 * count; found.length < count && limit <= maxStep; limit *= 2) {
      const ids = takeNext(limit);
      const strangers = ids.filter((id) => !seen.has(id) && !playTogether(documents, playerId, id));
      for (const id of ids) seen.add(id);
      for (const id of strangers) {
        // Some more than wanted, since a user may be missing.
        if (found.length >= 2 * count) break;
        const user = documents.get(documentPath('users', id));
        if (!user || !isHiddenPlayer(user)) found.push(user);
      }
      if (ids.length < limit) break;
    }
  };
  const friends = Object.values(accounts.playersOf('facebook.com', fbFriends));
  addFrom((limit) => friends.splice(0, limit));
  let last: StoredValue | undefined;
  addFrom((limit) => {
    const lately = documents.query({
      collection: collectionPath('presence'),
      // Not only earlier ones, since many may have been seen at the same moment.
      where: last instanceof Timestamp ? [where('presence', 'last_seen', '<=', last)] : [],
      orderBy: [{ field: ['last_seen'], descending: true }],
      limit,
    });
    last = lately.at(-1)?.data.last_seen;
    const here = lately.filter(({ data }) => data.status === 'online');
    return [...new Set([...here, ...lately].map(({ id }) => id))];
  });
  const shown = found.filter((user) => user !== undefined).slice(0, count);
  return listResponse(shown.map((user) => entryOf(documents, user)));
}

function fbFriends(call: Call): string {
  const { accounts, documents } = call;
  const fbIds = argumentsOf(call, (fields) => readTexts(fields, 'fbIds').slice(0, 500));
  return listResponse(
    Object.entries(accounts.playersOf('facebook.com', fbIds)).flatMap(([fbId, id]) => {
      const user = documents.get(documentPath('users', id));
      return user && !isHiddenPlayer(user) ? [entryOf(documents, user, fbId)] : [];
    }),
  );
}

const complianceToken = ({ accounts, playerId }: Call): string =>
  JSON.stringify({ success: true, token: accounts.proofs.issue({ playerId }) });

/** Stores one push token per phone. */
function updateToken(call: Call): string {
  const { documents, playerId } = call;
  const { platform, deviceId, token } = argumentsOf(call, (fields) => ({
    platform: readText(fields, 'platform'),
    deviceId: readText(fields, 'deviceId'),
    token: readText(fields, 'token'),
  }));
  if (!/^[\w-]{1,100}$/.test(deviceId)) throw new BackendError('invalid-argument', 'This is no device id');
  const entry = pushTokenShape.write({ playerId, platform, token, updatedAt: documents.now }) as StoredMap;
  if (!matchesShape(pushTokenShape.fields, undefined, entry)) {
    throw new BackendError('invalid-argument', 'This is no push token');
  }
  documents.set(documentPath('push_tokens', deviceId), entry);
  return JSON.stringify({ success: true });
}

function countDrawing({ before, after, documents }: Reacting<'drawings_v3'>): void {
  if (!before && after) countFor(documents, after.pid, 'drawings');
}

/** A guess record's id is the id of its player. */
function countGuess({ path, before, after, documents }: Reacting<'drawings_v3/guess_records'>): void {
  if (before || !after) return;
  const guessed = asMap(after.result).guessed === true;
  countFor(documents, path.at(-1), 'guessing');
  if (guessed) countFor(documents, path.at(-1), 'guessSuccess');
  const drawing = documents.get(documentPath('drawings_v3', path[1]!));
  countFor(documents, drawing?.pid, guessed ? 'drawingsGuessed' : 'drawingsFailed');
}

/** Counts a new game for both players, and a new drawing as received by the other player. */
function countGame({ before, after, documents }: Reacting<'games_v1'>): void {
  if (!after || !Array.isArray(after.players)) return;
  const drawingOf = (game: StoredMap | undefined, playerId: string) => {
    const canvas = (game?.canvasData as StoredMap | undefined)?.[playerId] as StoredMap | undefined;
    return canvas?.drawingKey ?? '';
  };
  const players = after.players.map(String);
  for (const playerId of players) {
    if (!before) countFor(documents, playerId, 'games');
    const opponentId = players.find((id) => id !== playerId);
    const received = opponentId && drawingOf(after, opponentId);
    if (received && received !== drawingOf(before, opponentId))
      countFor(documents, playerId, 'drawingsReceived');
  }
}

/**
 * Refuses a user name that is taken. The phone checks that as well, but two phones may ask for a name at the same
 * time.
 */
function keepNamesUnique({ path, before, after, documents }: Reacting<'users'>): void {
  if (!after || before?.name === after.name) return;
  const namesakes = documents.query({
    collection: collectionPath('users'),
    where: [where('users', 'name', '==', String(after.name ?? ''))],
    limit: 2,
  });
  if (namesakes.some(({ id }) => id !== path[1])) {
    throw new BackendError('already-exists', `Player with ${after.name} already exists`);
  }
}

export const players: FunctionTopic = {
  callables: { searchPlayers, recommendedFriends, fbFriends, complianceToken, updateToken },
  reactions: [
    { on: 'users', run: keepNamesUnique },
    { on: 'users', run: listNewName },
    { on: 'drawings_v3', run: countDrawing },
    { on: 'drawings_v3/guess_records', run: countGuess },
    { on: 'games_v1', run: countGame },
  ],
};
