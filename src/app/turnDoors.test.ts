import { of } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import type { GameModel } from '../data/games/GameModel';
import { openGuess } from '../games/chat/openGuess';
import { openGroupGuess } from '../groups/chat/openGroupGuess';
import { playCanvas } from '../groups/play/home/playCanvas';
import { describeNotification } from '../notifications/bannerKinds';
import { waysToPlay } from '../profile/StartGameCard';
import type { Group } from '../records/groups/Group';
import type { GroupSlot } from '../records/groups/GroupSlot';
import { emptyPlayerRecord, type PlayerRecord } from '../records/PlayerRecord';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { Backend } from '../registry/contracts/Backend';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupGallery } from '../registry/contracts/GroupGallery';
import { GroupPlayService } from '../registry/contracts/GroupPlayService';
import { GroupsService } from '../registry/contracts/GroupsService';
import type { InAppNotification } from '../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { openPlayerScope } from '../registry/services';
import { openGame, openRandomMatch } from '../services/games/gameNavigation';
import { groupLinks, openGroupHomeScreen } from '../services/groups/groupNavigation';
import { beginTurn, type TurnChoice } from '../services/turns/unfinishedTurn';
import { appNavigator, type RouteName } from '../ui/navigation/Navigator';
import { closeTopPopup } from '../ui/overlays/overlays';

const player: PlayerRecord = { ...emptyPlayerRecord, user: { ...emptyPlayerRecord.user, id: 'bo' } };
const game = {
  id: 'game',
  opponentId: 'bo',
  opponentName: 'Bo',
  myCanvasState: 'guess',
  state: { storage: 'store' },
  loadPlayers: async () => {},
} as unknown as GameModel;
const group = { id: 'group', name: 'Owls', memberIds: ['bo'], archivedBy: [] } as unknown as Group;
const hung = { id: 'canvas', groupId: 'group', state: 'guess', turn: 'bo', turnDrawingKey: 'drawing' };
const slot = hung as unknown as GroupSlot;
const mine = { ...hung, state: 'draw', turn: 'me', turnTs: Timestamp.now() } as unknown as GroupSlot;

let hasGame: boolean;
const release = vi.fn();
const claim = vi.fn();
const giveUpOthers = vi.fn();
const tapBanner = async (notification: InAppNotification) =>
  (await describeNotification(notification))?.action?.();

/** All ways out of a turn, with the turn that each leads to. */
const doors: readonly (readonly [name: string, about: string | undefined, open: () => unknown])[] = [
  ['a game at home', 'bo', () => openGame(game)],
  ['PLAY on a card or in Spotlight', 'bo', () => waysToPlay(player, 'friends').onPlay()],
  [
    'START A GAME there',
    'bo',
    () => {
      hasGame = false;
      waysToPlay(player, 'friends').onPlay();
    },
  ],
  ['a random match', '', openRandomMatch],
  ['GUESS in the chat of a game', 'bo', () => openGuess(game, 'drawing')],
  ["GUESS in a group's chat", 'drawing', () => openGroupGuess(group, 'drawing')],
  ['a canvas to guess', 'drawing', () => playCanvas(group, slot)],
  ['a canvas to draw on', 'canvas', () => playCanvas(group, mine)],
  ['the banner of a drawing', 'bo', () => tapBanner({ kind: 'drawingReceived', subjectId: 'game' })],
  ['the banner of a friend', 'bo', () => tapBanner({ kind: 'inviteFriend', subjectId: 'bo' })],
  [
    "the banner of a group's drawing",
    'drawing',
    () => tapBanner({ kind: 'groupDrawingReceived', subjectId: 'group', drawer: player, slot }),
  ],
  [
    'the banner of an invitation to a group',
    undefined,
    () => tapBanner({ kind: 'groupInviteFriend', subjectId: 'group', inviterId: 'bo' }),
  ],
  ['a link to a group', undefined, () => groupLinks.openFromLink('group')],
];

const go = (name: string) => void appNavigator.push(name as RouteName, [] as never);

/** Starts a turn and opens two pages above it. */
function playTurn(about: string | undefined) {
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  go('the turn');
  const questions: TurnChoice[] = [];
  const end = beginTurn({ about, page: appNavigator.top?.key, ask: (choice) => questions.push(choice) });
  go('/shop');
  go('/spotLight');
  return { questions, end };
}

beforeEach(() => {
  hasGame = true;
  release.mockClear();
  giveUpOthers.mockClear();
  appNavigator.setTable((name) => ({ name, content: () => null, transition: 'none' }));
  const scope = openPlayerScope();
  const services = [
    [AppAnalytics, { logEvent: () => {} }],
    [OwnPlayer, { playerId: 'me', currentPlayer: emptyPlayerRecord }],
    [Players, { fetchPlayer: async () => player }],
    [GamesService, { findGame: () => (hasGame ? game : undefined), cachedGame: async () => game }],
    [Backend, { documents: { get: async () => undefined } }],
    [FeatureLoader, { open: async () => {} }],
    [GroupsService, { getGroupCached: async () => group, groupStream: () => of(group) }],
    [GroupGallery, { fetchGroupDrawing: async () => ({ id: 'drawing', slotId: 'canvas' }) }],
    [
      GroupPlayService,
      {
        claimSlot: claim,
        giveUpOtherClaimedSlots: giveUpOthers,
        slotStream: () => of(mine),
        releaseSlotClaim: release,
      },
    ],
  ] as const;
  for (const [key, value] of services)
    scope.register(key as typeof FeatureLoader, value as unknown as FeatureLoader);
});

test.each(doors)(
  '%s leads back to its turn and asks before it leads away from another one',
  async (...door) => {
    const [, about, open] = door;
    if (about !== undefined) {
      const { questions, end } = playTurn(about);
      await open();
      expect([appNavigator.names, questions]).toEqual([['/home', 'the turn'], []]);
      end();
    }
    hasGame = true;
    const { questions, end } = playTurn('another one');
    const before = appNavigator.names;
    const [home] = appNavigator.stack.value;
    await open();
    expect([appNavigator.names, questions.length]).toEqual([before, 1]);
    questions[0]!.stay();
    expect(appNavigator.names).toEqual(['/home', 'the turn']);
    questions[0]!.leave();
    expect(appNavigator.names).not.toContain('the turn');
    // Opened anew behind the other page, it would count as a visit.
    expect(appNavigator.stack.value[0]).toBe(home);
    end();
  },
);

const canvasDoors = doors.filter(([, about]) => about === 'drawing' || about === 'canvas');

test.each(canvasDoors)('%s frees the other canvases that the player has won', async (_, __, open) => {
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  await open();
  expect(giveUpOthers.mock.calls).toEqual([['group', 'canvas']]);
});

test("a turn that a banner had opened closes when the player leaves it for the group's home", async () => {
  const { questions, end } = playTurn('another one');
  openGroupHomeScreen(group);
  expect(appNavigator.names).toEqual(['/home', '/groupHomeScreen']);
  await playCanvas(group, slot);
  expect(questions).toEqual([]);
  end();
});

test('no door leads back to a page whose game has ended, in whatever order it says so', () => {
  const { questions, end } = playTurn(undefined);
  const endTurn = beginTurn({ about: 'bo', page: appNavigator.stack.value[1]?.key });
  openGame(game);
  expect(questions).toHaveLength(1);
  endTurn();
  end();
});

test("PLAY in the opponent's Spotlight leads back to the page on which the player waits for them", () => {
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  const waiting = { ...game, myCanvasState: 'wait' } as unknown as GameModel;
  openGame(waiting);
  go('/spotLight');
  openGame(waiting);
  expect(appNavigator.names).toEqual(['/home', '/waitPage']);
  // Another player's card, in a group that a banner has opened.
  go('/groupInfo');
  openGame({ ...waiting, opponentId: 'eve' } as GameModel);
  expect(appNavigator.names).toEqual(['/home', '/waitPage', '/groupInfo', '/waitPage']);
});

test.each([
  ['drawingReceived', '/loadGame', '/loadGame'],
  ['drawingReceived', '/createGame', '/loadGame'],
  ['inviteFriend', '/loadGame', '/createGame'],
  ['inviteFriend', '/createGame', '/createGame'],
  ['groupDrawingReceived', '/loadGame', '/groupGuessingScreen'],
] as const)('the banner %s opens its game also while %s opens another one', async (kind, before, after) => {
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  go(before);
  const { top } = appNavigator;
  await tapBanner({ kind, subjectId: 'game', drawer: player, slot });
  expect(appNavigator.names).toEqual(['/home', after]);
  expect(appNavigator.top).not.toBe(top);
});

test('a page that loads first never opens over one that a banner has opened meanwhile', async () => {
  const banner = await describeNotification({
    kind: 'groupDrawingReceived',
    subjectId: 'group',
    drawer: player,
    slot,
  });
  const slowDoors = [
    () => openGuess(game, 'drawing'),
    () => openGroupGuess(group, 'drawing'),
    () => playCanvas(group, slot),
    () => playCanvas(group, mine),
    () => banner?.action?.(),
  ];
  for (const open of slowDoors) {
    void appNavigator.replaceAll('/home' as RouteName, [] as never);
    const opening = open();
    go('/loadGame');
    await opening;
    expect(appNavigator.names).toEqual(['/home', '/loadGame']);
  }
  // The canvas to draw on is free for others again.
  expect(release).toHaveBeenCalledOnce();
});

test.each([
  ["the group's home again", group, 0],
  ['the home of another group', { ...group, id: 'other' }, 1],
])(
  'a canvas that opens too late, at %s, is only kept for a player who sees it',
  async (_, home, releases) => {
    openGroupHomeScreen(group);
    const opening = playCanvas(group, mine);
    void appNavigator.replaceAll('/home' as RouteName, [] as never);
    openGroupHomeScreen(home);
    await opening;
    expect(appNavigator.names).toEqual(['/home', '/groupHomeScreen']);
    expect(release).toHaveBeenCalledTimes(releases);
  },
);

const drawOnFree = () => void playCanvas(group, { ...mine, state: 'empty', turn: '' });

test.each([
  ['has gone elsewhere is free for others again', () => go('/loadGame'), () => {}, ['/loadGame'], 1],
  ["has gone on at the group's home waits there, and doesn't open by itself", () => {}, () => {}, [], 0],
  ['has gone on and tapped it again opens', () => {}, drawOnFree, ['/groupWordSelection'], 0],
])('a canvas that is claimed only after the player %s', async (_, leave, goOn, above, releases) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  claim.mockReturnValue(new Promise((resolve) => setTimeout(resolve, 20_000, 'claimed')));
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  openGroupHomeScreen(group);
  drawOnFree();
  leave();
  await vi.advanceTimersByTimeAsync(12_000);
  closeTopPopup();
  goOn();
  await vi.advanceTimersByTimeAsync(8000);
  vi.useRealTimers();
  expect(appNavigator.names).toEqual(['/home', '/groupHomeScreen', ...above]);
  expect(release).toHaveBeenCalledTimes(releases);
});

test.each([
  ['leaves while the words are still loading is free for others again', () => appNavigator.back(), 1],
  ['draws on stays theirs', () => void appNavigator.replace('/groupDrawingScreen', [] as never), 0],
])('a canvas that the player %s', async (_, goOn, releases) => {
  void appNavigator.replaceAll('/home' as RouteName, [] as never);
  await playCanvas(group, mine);
  release.mockClear();
  goOn();
  await Promise.resolve();
  expect(release).toHaveBeenCalledTimes(releases);
});
