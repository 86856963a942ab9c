import type { CollectionName } from '../../src/records/collections.ts';

export const actions = ['get', 'list', 'create', 'update', 'delete'] as const;
export type Action = (typeof actions)[number];

const plays = 'plays(root)';
const belongs = 'belongs(root)';
const isFrom = (field: string) => `resource.data.${field} == player()`;
/** Whoever asks for a document that isn't there may know that. */
const missingOr = (condition: string) => `resource == null || ${condition}`;

/**
 * Access rules of `server/documents/rules/` that a hosted project's own language can say as well, or more strictly.
 * Whoever changes one there changes it here. What stands in neither place is refused.
 */
export const translations: { readonly [Name in CollectionName]?: { readonly [On in Action]?: string } } = {
  private_user: {
    create: "isPlayer(id) && request.resource.data.keys().hasOnly(['featureData'])",
    update:
      "isPlayer(id) && request.resource.data.diff(resource.data).affectedKeys().hasOnly(['featureData'])",
  },
  'inventory/purchases': { create: 'isPlayer(root)' },
  games_v1: {
    get: missingOr('player() in resource.data.players'),
    list: 'player() in resource.data.players',
    delete: "player() in resource.data.players && resource.data.status != 'blocked'",
  },
  'games_v1/chat': { get: plays, list: plays },
  'games_v1/chat_logs': {
    get: plays,
    list: plays,
    create: `isPlayer(id) && ${plays}`,
    update: `isPlayer(id) && ${plays}`,
    delete: `isPlayer(id) && ${plays}`,
  },
  matchmaking: { get: missingOr(isFrom('createdBy')), list: isFrom('createdBy') },
  drawings_v3: {
    get: 'true',
    list: isFrom('pid'),
    delete: `!('sid' in resource.data) && ${isFrom('pid')}`,
  },
  inbox: { get: missingOr(isFrom('playerId')), list: isFrom('playerId'), delete: isFrom('playerId') },
  support_incidents: {
    create: 'request.resource.data.createdBy == player() && request.resource.data.playerId == player()',
  },
  groups: {
    get: 'true',
    list: "resource.data.type == 'public' || player() in resource.data.memberIds || player() in resource.data.invitedIds",
  },
  'groups/group_chat': { get: belongs, list: belongs },
  'groups/chat_logs': {
    create: `isPlayer(id) && ${belongs}`,
    update: `isPlayer(id) && ${belongs}`,
    delete: `isPlayer(id) && ${belongs}`,
  },
};
