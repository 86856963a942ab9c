import { BehaviorSubject, throwError } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { Timestamp } from '../backend/Timestamp';
import { ownDrawingsPage } from '../data/drawings/ownDrawingsPage';
import { gameDrawingToMap, newGameDrawing } from '../records/DrawingData';
import type { Group } from '../records/groups/Group';
import { newWord } from '../records/Word';
import { ProfileBloc, type ProfileOptions } from './ProfileBloc';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const player = {
  playerId: 'ada',
  updateDisplayName: vi.fn(async () => true),
  unsentPhoto: undefined,
  uploadAvatar: vi.fn(async (): Promise<string | undefined> => 'scrawlixme://ada'),
};

function open(options: Partial<ProfileOptions> = {}) {
  const onFailure = vi.fn();
  const bloc = new ProfileBloc({
    player,
    groups: new BehaviorSubject([]),
    loadDrawings: async () => [],
    onFailure,
    ...options,
  });
  return { bloc, onFailure };
}

test('all drawings of the player are loaded page by page, newest first', async () => {
  const backend = await server.connect();
  const { uid } = await backend.accounts.signInAnonymously();
  const drawing = (playerId: string, minute: number) => {
    const blank = newGameDrawing('game', 'canvas', playerId, { ...newWord(), word: `${minute}` });
    const time = Timestamp.fromMillis(minute * 60_000);
    const meta = { canvasSize: { width: 390, height: 405 }, createdAt: time, endedAt: time, drawingTime: 0 };
    return gameDrawingToMap({ ...blank, meta: { ...blank.meta, ...meta } });
  };
  server.services.commits.run((documents) => {
    for (let minute = 0; minute < 23; minute++) {
      documents.set(['drawings_v3', `own${minute}`], drawing(uid, minute));
      documents.set(['drawings_v3', `other${minute}`], drawing('bo', minute));
    }
  });
  const loadDrawings = vi.fn<ProfileOptions['loadDrawings']>((after) =>
    ownDrawingsPage(backend.documents, uid, after),
  );
  const { bloc } = open({ loadDrawings });
  while (bloc.state.more !== 'none') {
    await vi.waitFor(() => expect(bloc.state.more).not.toBe('loading'));
    // Scrolling sends this event many times.
    for (let times = 0; times < 3; times++) bloc.add({ type: 'LoadMoreProfileDrawings' });
  }
  expect(bloc.state.drawings.map(({ word }) => Number(word))).toEqual(
    Array.from({ length: 23 }, (_, minute) => 22 - minute),
  );
  expect(loadDrawings).toHaveBeenCalledTimes(3);
});

test('a page that could not be loaded is requested again', async () => {
  expectLog('error', 'The own drawings cannot be read');
  const loadDrawings = vi.fn().mockRejectedValueOnce(new Error('no line')).mockResolvedValue([]);
  const { bloc } = open({ loadDrawings });
  await vi.waitFor(() => expect(bloc.state.more).toBe('failed'));
  bloc.add({ type: 'LoadMoreProfileDrawings' });
  await vi.waitFor(() => expect(bloc.state.more).toBe('none'));
});

test('owned groups come first, and the list stays empty if they cannot be loaded', () => {
  expectLog('error', 'The groups of the profile cannot be followed');
  const group = (id: string, roles: Partial<Group>) =>
    ({
      id,
      ownerIds: [],
      moderatorIds: [],
      memberIds: ['ada'],
      invitedIds: [],
      ...roles,
    }) as unknown as Group;
  const groups = [group('member', {}), group('moderator', { moderatorIds: ['ada'] })];
  const { bloc } = open({ groups: new BehaviorSubject([...groups, group('owner', { ownerIds: ['ada'] })]) });
  expect(bloc.state.groups.map(({ id }) => id)).toEqual(['owner', 'moderator', 'member']);
  expect(open({ groups: throwError(() => new Error('refused')) }).bloc.state.groups).toEqual([]);
});

test('the player is told when a photo or name was not saved, and the old photo shows again', async () => {
  const { bloc, onFailure } = open();
  player.uploadAvatar.mockResolvedValueOnce(undefined);
  player.updateDisplayName.mockResolvedValueOnce(false);
  bloc.add({ type: 'ProfilePhotoPicked', photo: new Uint8Array(1) });
  expect(bloc.state.photo).toBeDefined();
  bloc.add({ type: 'ProfileNameChanged', name: 'Ada' });
  await vi.waitFor(() => expect(onFailure).toHaveBeenCalledTimes(2));
  expect(bloc.state.photo).toBeUndefined();
});
