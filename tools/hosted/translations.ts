import { maxListed } from '../../server/documents/rules/common.ts';
import type { CollectionName, StoredOf } from '../../src/records/collections.ts';

export const readings = ['get', 'list'] as const;
export type Reading = (typeof readings)[number];

const plays = 'plays(root)';
const belongs = 'belongs(root)';
const isShort = `request.query.limit <= ${maxListed}`;

type StoredField<Name extends CollectionName> = keyof StoredOf<Name> & string;
/** Returns the path of a field of `data`, a document of the given kind. The compiler checks the name. */
export const field = <Name extends CollectionName>(data: string, _kind: Name, name: StoredField<Name>) =>
  `${data}.${name}`;
const asked = <Name extends CollectionName>(kind: Name, name: StoredField<Name>) =>
  field('resource.data', kind, name);
const names = <Name extends CollectionName>(kind: Name, list: StoredField<Name>) =>
  `player() in ${asked(kind, list)}`;
const isFrom = <Name extends CollectionName>(kind: Name, sender: StoredField<Name>) =>
  `${asked(kind, sender)} == player()`;
/** Players may learn that a document doesn't exist. */
const missingOr = (condition: string) => `resource == null || ${condition}`;

/** In a list, rules know only those fields that the query filters by: these have to name a player or a group. */
const isNamed = `(${asked('drawings_v3', 'pid')} != null || ${asked('drawings_v3', 'gid')} != null)`;

/**
 * The read rules of `server/documents/rules/` in the hosted project's own language. Change both together. Collections
 * that are in neither place are refused.
 */
export const translations: { readonly [Name in CollectionName]?: { readonly [On in Reading]?: string } } = {
  games_v1: {
    get: missingOr(names('games_v1', 'players')),
    list: names('games_v1', 'players'),
  },
  'games_v1/chat': { get: plays, list: plays },
  'games_v1/chat_logs': { get: plays, list: plays },
  matchmaking: {
    get: missingOr(isFrom('matchmaking', 'createdBy')),
    list: isFrom('matchmaking', 'createdBy'),
  },
  drawings_v3: { get: 'true', list: `belongs(${asked('drawings_v3', 'gid')}) || ${isNamed} && ${isShort}` },
  users: { get: 'true', list: isShort },
  presence: { get: 'true', list: 'false' },
  spotlight: { get: 'true', list: `${asked('spotlight', 'playerId')} != null` },
  inbox: { get: missingOr(isFrom('inbox', 'playerId')), list: isFrom('inbox', 'playerId') },
  groups: {
    get: 'true',
    list: `${names('groups', 'memberIds')} || ${names('groups', 'invitedIds')}`,
  },
  'groups/group_chat': { get: belongs, list: belongs },
};
