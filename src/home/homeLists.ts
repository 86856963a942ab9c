import type { GameModel } from '../data/games/GameModel';
import type { MatchData } from '../records/MatchData';
import type { GroupInvitation } from '../registry/contracts/GroupsService';
import type { GroupTurn } from '../services/groups/groupTurns';
import type { HomeData } from './HomeBloc';

export type HomeItem =
  /** `leaving`: has just been put aside. */
  | {
      readonly type: 'game' | 'leaving' | 'archived';
      readonly key: string;
      readonly game: GameModel;
    }
  | { readonly type: 'group' | 'archivedGroup'; readonly key: string; readonly turn: GroupTurn }
  | { readonly type: 'invitation'; readonly key: string; readonly invitation: GroupInvitation }
  | { readonly type: 'match'; readonly key: string; readonly match: MatchData }
  /** Opens and closes the list of archived games. */
  | {
      readonly type: 'archive';
      readonly key: string;
      readonly isOpen: boolean;
      readonly games: readonly GameModel[];
    };

export interface HomeLists {
  readonly yours: readonly HomeItem[];
  readonly theirs: readonly HomeItem[];
}

/** The opponent has guessed, and the player can watch how. */
export const isWatchable = (game: GameModel): boolean => game.myCanvasState === 'playback';

const lastMove = (item: HomeItem): number => {
  if (item.type === 'group') return item.turn.group.updatedAt.toMillis();
  return 'game' in item ? (item.game.game?.updatedAt.toMillis() ?? 0) : 0;
};
const isFilm = (item: HomeItem): boolean => 'game' in item && isWatchable(item.game);

/** What waits for the player, and what waits for others; films first, then the newest move. */
export function homeLists({ activeGames, matches, groups }: HomeData): HomeLists {
  const rows = (mine: boolean): HomeItem[] =>
    [
      ...(groups?.active ?? [])
        .filter(({ turn }) => (turn !== undefined) === mine)
        .map((turn): HomeItem => ({ type: 'group', key: turn.group.id, turn })),
      ...activeGames
        .filter((game) => game.isMyTurn === mine)
        .map(
          (game): HomeItem => ({ type: game.isGameArchivedByMe ? 'leaving' : 'game', key: game.id, game }),
        ),
    ].sort((one, other) => Number(isFilm(other)) - Number(isFilm(one)) || lastMove(other) - lastMove(one));
  const invitations = (groups?.invitations ?? []).map(
    (invitation): HomeItem => ({
      type: 'invitation',
      key: `invitation ${invitation.group.id}`,
      invitation,
    }),
  );
  return {
    yours: [...invitations, ...rows(true)],
    theirs: [...matches.map((match) => ({ type: 'match' as const, key: match.id, match })), ...rows(false)],
  };
}

/** Archived games and groups behind a title. */
export function archiveItems({ archivedGames, groups }: HomeData, isOpen: boolean): HomeItem[] {
  const archivedGroups = groups?.archived ?? [];
  if (archivedGames.length + archivedGroups.length === 0) return [];
  const title: HomeItem = { type: 'archive', key: 'archive', isOpen, games: archivedGames };
  if (!isOpen) return [title];
  return [
    title,
    ...archivedGames.map((game) => ({ type: 'archived' as const, key: `archived ${game.id}`, game })),
    ...archivedGroups.map((turn) => ({
      type: 'archivedGroup' as const,
      key: `archived ${turn.group.id}`,
      turn,
    })),
  ];
}

/** Made while home is loading: browsers need long for it, and a game that arrives must show at once. */
const clockTime = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });

/** When something last happened, as lists show it: the time of today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date()): string {
  const day = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  if (day(time) === day(now)) return clockTime.format(time);
  if (day(time) === yesterday.getTime()) return 'Yesterday';
  const two = (number: number) => String(number).padStart(2, '0');
  return `${two(time.getMonth() + 1)}/${two(time.getDate())}/${two(time.getFullYear() % 100)}`;
}

const waitsForMe = (game: GameModel): boolean => game.isMyTurn || isWatchable(game);

/** How many rows of a list wait for the player. */
export const waitingIn = (items: readonly HomeItem[]): number =>
  items.filter(
    (item) =>
      item.type === 'invitation' ||
      (item.type === 'group' && item.turn.turn !== undefined) ||
      (item.type === 'game' && waitsForMe(item.game)),
  ).length;

export const waitingGames = ({ activeGames }: HomeData): number => activeGames.filter(waitsForMe).length;
