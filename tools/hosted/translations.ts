import type { CollectionName, StoredOf } from '../../src/records/collections.ts';

export const readings = ['get', 'list'] as const;
export type Reading = (typeof readings)[number];

const plays = 'plays(root)';
const belongs = 'belongs(root)';
/** As long as the game's own lists. Nobody needs all that there is. */
const isShort = 'request.query.limit <= 10';
const names = <Name extends CollectionName>(_kind: Name, field: keyof StoredOf<Name> & string) =>
  `player() in resource.data.${field}`;
const isFrom = (field: string) => `resource.data.${field} == player()`;
/** Whoever asks for a document that isn't there may know that. */
const missingOr = (condition: string) => `resource == null || ${condition}`;

/**
 * Who may read what, as `server/documents/rules/` has it, in the hosted project's own language. Whoever changes one
 * there changes it here. What stands in neither place is refused.
 */
export const translations: { readonly [Name in CollectionName]?: { readonly [On in Reading]?: string } } = {
  games_v1: {
    get: missingOr(names('games_v1', 'players')),
    list: names('games_v1', 'players'),
  },
  'games_v1/chat': { get: plays, list: plays },
  'games_v1/chat_logs': { get: plays, list: plays },
  matchmaking: { get: missingOr(isFrom('createdBy')), list: isFrom('createdBy') },
  // That a list has to name its player, game or group can't be said there.
  drawings_v3: { get: 'true', list: `resource.data.archived == true || ${isShort}` },
  users: { get: 'true', list: isShort },
  presence: { get: 'true', list: 'false' },
  inbox: { get: missingOr(isFrom('playerId')), list: isFrom('playerId') },
  groups: {
    get: 'true',
    list: "resource.data.type == 'public' || player() in resource.data.memberIds || player() in resource.data.invitedIds",
  },
  'groups/group_chat': { get: belongs, list: belongs },
};
