import { expect, test } from 'vitest';
import { importProblem } from './rules';

test.each([
  // A folder that is not listed is a feature.
  ['src/zoo/Zoo.tsx', 'src/data/games/turnRules', true],
  ['src/zoo/Zoo.tsx', 'src/drawing/DrawingBoard', true],
  ['src/zoo/Zoo.tsx', 'src/home/HomePage', false],
  ['src/home/HomePage.tsx', 'src/zoo/Zoo', false],
  ['src/zoo/cage/Cage.tsx', 'src/app/pages', false],
  ['src/data/readZoo.ts', 'src/zoo/Zoo', false],
  ['src/home/HomePage.tsx', 'src/games/askToDeleteGame', true],
  ['src/games/WaitPage.tsx', 'src/home/HomePage', false],
  ['src/groups/play/GroupPage.tsx', 'src/groups/membership/MemberList', true],
  ['src/groups/membership/MemberList.tsx', 'src/groups/play/GroupPage', false],
  ['src/ui/text.ts', 'src/services/audio/GameAudio', false],
  ['src/ui/lab/KitLab.tsx', 'src/services/audio/GameAudio', true],
  ['src/main.tsx', 'src/app/startUp', true],
  ['bench/run.ts', 'src/app/startUp', false],
  ['src/turns/pendingMoves.ts', 'src/backend/local/Line', false],
  ['src/data/players/Avatars.ts', 'server/main', false],
  ['src/data/players/players.test.ts', 'server/testing/testServer', true],
  ['server/functions/games.ts', 'src/data/games/turnRules', true],
  ['server/functions/games.ts', 'src/ui/text', false],
  ['server/functions/games.ts', 'src/drawing/DrawingBoardView.tsx', false],
])('%s uses %s: %s', (from, to, isAllowed) => {
  expect(importProblem({ from, to }) === undefined).toBe(isAllowed);
});

test('contracts may import the types of models in data, but not their code', () => {
  const use = { from: 'src/registry/contracts/GamesService.ts', to: 'src/data/games/GameModel' };
  expect(importProblem({ ...use, isType: true })).toBeUndefined();
  expect(importProblem(use)).toBeDefined();
});
