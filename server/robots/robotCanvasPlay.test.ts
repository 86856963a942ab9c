import { afterEach, beforeEach, expect, test } from 'vitest';
import { drawingLifetime, drawnBy, turnOf } from '../../src/data/groups/canvasRules';
import { newGroupRecord } from '../../src/data/groups/createGroup';
import { newGroupMember } from '../../src/data/groups/recordStep';
import { turnChanges } from '../../src/data/groups/turnChanges';
import { seededRandom } from '../../src/random';
import { groupDrawingToMap, newGroupDrawing, readGroupDrawingMap } from '../../src/records/DrawingData';
import { documentPath } from '../../src/records/documentPath';
import { groupShape } from '../../src/records/groups/Group';
import { groupMemberShape } from '../../src/records/groups/GroupMember';
import { type GroupSlot, groupSlotShape } from '../../src/records/groups/GroupSlot';
import { day } from '../../src/state/durations';
import { canvases } from '../functions/groups/canvases';
import { membership } from '../functions/groups/membership';
import { Services } from '../Services';
import { withoutRobots } from '.';
import { paintingCanvases, robotCanvasPlay } from './robotCanvasPlay';
import { drawFromLibrary } from './robotDrawing';

const random = seededRandom(7);
let services: Services;
let clock: number;
beforeEach(() => {
  clock = Date.now();
  const topics = [membership, canvases, robotCanvasPlay({ random })];
  services = new Services({ topics, rules: {}, refuseUnindexed: true, clock: () => clock });
});
afterEach(() => services.close());

const wait = (seconds: number) => {
  for (let second = 0; second < seconds; second++) {
    clock += 1000;
    services.runJob(paintingCanvases);
  }
};
const slots = (): GroupSlot[] =>
  services.store.query({ collection: ['groups', 'g', 'slots'] }).map(({ data }) => groupSlotShape.read(data));

function gather(...memberIds: string[]): void {
  services.commits.run((documents) => {
    const group = newGroupRecord('g', 'ada', { type: 'private', name: 'Owls' });
    documents.set(['groups', 'g'], groupShape.write({ ...group, memberIds }));
    for (const id of memberIds) {
      documents.set(['groups', 'g', 'members', id], groupMemberShape.write(newGroupMember(id, 'member')));
    }
  });
}

/** Lets Ada draw on a free canvas. */
function draw(): string {
  const free = slots().find(({ state }) => state === 'empty')!;
  const path = documentPath('groups/slots', 'g', free.id);
  services.commits.run((documents) => documents.update(path, turnChanges(drawnBy('ada'))));
  services.commits.run((documents) => {
    const turn = turnOf(groupSlotShape.read(documents.get(path)));
    const drawing = drawFromLibrary('CAT', documents.now, (word) =>
      newGroupDrawing('g', free.id, turn, 'ada', word),
    );
    documents.set(['drawings_v3', drawing.id], groupDrawingToMap(drawing));
  });
  return free.id;
}

test('a lone player finds a drawing to guess and free canvases, and robots guess what they draw', () => {
  gather('ada', 'house-inkybot', 'house-pixelbot');
  wait(70);
  const states = () =>
    slots()
      .map(({ state }) => state)
      .sort();
  expect(states()).toEqual(['empty', 'empty', 'guess']);
  const id = draw();
  wait(45);
  expect(slots().find((slot) => slot.id === id)).toMatchObject({ currentStreak: 1, guessCount: 1 });
  wait(45);
  expect(states()).toEqual(['empty', 'guess', 'guess']);
  expect(slots().every(({ turn }) => turn !== 'ada')).toBe(true);
});

test('robots never draw on canvases that players have bought', () => {
  gather('ada', 'house-inkybot');
  services.commits.run((documents) => {
    for (const { id } of slots()) documents.update(['groups', 'g', 'slots', id], { type: 'limitedDrawing' });
  });
  wait(70);
  expect(slots().map(({ state }) => state)).toEqual(['empty', 'empty', 'empty']);
  const id = draw();
  wait(90);
  expect(slots().find((slot) => slot.id === id)).toMatchObject({
    state: 'empty',
    guessCount: 1,
    drawCount: 1,
  });
});

test('robots leave the last free canvas to players, however many they have bought', () => {
  gather('ada', 'house-inkybot');
  services.commits.run((documents) => {
    for (const { id } of slots().slice(1)) {
      documents.update(['groups', 'g', 'slots', id], { type: 'limitedDrawing' });
    }
  });
  wait(70);
  expect(slots().map(({ state }) => state)).toEqual(['empty', 'empty', 'empty']);
});

test('robots that draw for a group at the same time draw different words', () => {
  services.close();
  const topics = [membership, canvases, robotCanvasPlay({ random: () => 0.5 })];
  services = new Services({ topics, rules: {}, clock: () => clock });
  gather('ada', 'house-inkybot');
  services.commits.run((documents) => {
    for (const { id } of slots().slice(0, 2)) {
      documents.update(documentPath('groups/slots', 'g', id), turnChanges(drawnBy('house-inkybot')));
    }
  });
  clock += 60_000;
  while (services.runJob(paintingCanvases));
  const drawings = services.store.query({ collection: ['drawings_v3'] });
  const words = drawings.map(({ data }) => readGroupDrawingMap(data).meta.word.word);
  expect([words.length, new Set(words).size]).toEqual([2, 2]);
});

test("robots leave a player's drawing to other players in the group", () => {
  gather('ada', 'bob', 'house-inkybot');
  const id = draw();
  wait(120);
  expect(slots().find((slot) => slot.id === id)).toMatchObject({ state: 'guess', turn: 'ada' });
});

test("a robot guesses another robot's drawing shortly before it expires, if no player does", () => {
  gather('ada', 'house-inkybot', 'house-pixelbot');
  wait(70);
  const isUp = () => slots().some(({ state }) => state === 'guess');
  expect(isUp()).toBe(true);
  clock += drawingLifetime - 3 * 3_600_000;
  wait(1);
  expect(isUp()).toBe(true);
  // Robots take up to 40 seconds for a guess.
  clock += 3_600_000 + 40_000;
  wait(1);
  expect(slots().filter(({ guessCount }) => guessCount === 1)).toMatchObject([{ currentStreak: 1 }]);
});

test('robots stop drawing when nobody has come for two weeks, keep the streak, and go on when a player is back', () => {
  gather('ada', 'house-inkybot', 'house-pixelbot');
  wait(70);
  const states = () => slots().map(({ state }) => state);
  clock += 15 * day;
  wait(120);
  expect(states()).toEqual(['empty', 'empty', 'empty']);
  expect(slots().reduce((sum, { currentStreak }) => sum + currentStreak, 0)).toBe(1);
  services.commits.run((documents) =>
    documents.update(['groups', 'g', 'members', 'ada'], { lastSeen: documents.now }),
  );
  wait(70);
  expect(states()).toContain('guess');
});

test.each([
  ['the person who has been there for longest', ['bob', 'cleo'], ['bob']],
  ['nobody, and is gone', [], undefined],
])(
  'a group that a robot has inherited goes to %s, also while robots are switched off',
  (_, people, ownerIds) => {
    services.close();
    services = new Services({
      topics: [membership, canvases, ...withoutRobots()],
      rules: {},
      clock: () => clock,
    });
    gather('ada', 'house-inkybot', ...people);
    services.commits.run((documents) => {
      const memberIds = ['house-inkybot', ...people];
      documents.update(['groups', 'g'], { memberIds, ownerIds: ['house-inkybot'] });
    });
    expect(services.store.get(['groups', 'g'])?.data.ownerIds).toEqual(ownerIds);
  },
);
