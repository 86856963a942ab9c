import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { newGuest } from '../e2e/support/players';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { newGroupMember } from '../src/data/groups/recordStep';
import { groupShape } from '../src/records/groups/Group';
import { groupMemberShape } from '../src/records/groups/GroupMember';
import { emptyGroupSlot, groupSlotShape } from '../src/records/groups/GroupSlot';
import { newUserData, userDataToJson } from '../src/records/UserData';
import type { Report } from './run';

const groupId = 'owls';
const members = 50;
const canvases = 10;
const visits = 3;

/** Measures how soon the canvases of a large group show on a slow phone, each time after a restart of the game. */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  try {
    const { id, page } = await newGuest(game);
    found(game, id);
    const times: number[] = [];
    for (let visit = 0; visit < visits; visit++) times.push(await firstVisit(page));
    const median = times.sort((a, b) => a - b)[Math.floor(visits / 2)]!;
    report(
      `a group of ${members} with ${canvases} canvases, slowed 4 times`,
      `${median.toFixed(0)} ms`,
      '≤ 1500 ms',
      median <= 1500,
    );
  } finally {
    await game.close();
  }
}

function found(game: OpenGame, playerId: string): void {
  const others = Array.from({ length: members - 1 }, (_, number) => `member${number}`);
  const memberIds = [playerId, ...others];
  game.documents((documents) => {
    const group = newGroupRecord(groupId, playerId, { type: 'private', name: 'Night Owls' });
    documents.set(['groups', groupId], groupShape.write({ ...group, memberIds }));
    documents.update(['users', playerId], [[['level'], 5]]);
    for (const other of others) {
      documents.set(['users', other], userDataToJson(newUserData('', other, other, undefined)));
    }
    for (const member of memberIds) {
      const role = member === playerId ? 'owner' : 'member';
      documents.set(
        ['groups', groupId, 'members', member],
        groupMemberShape.write(newGroupMember(member, role)),
      );
    }
    for (const turn of others.slice(0, canvases)) {
      const canvas = { ...emptyGroupSlot, id: `of-${turn}`, version: 1, groupId, maxDrawings: 1000 };
      documents.set(
        ['groups', groupId, 'slots', canvas.id],
        groupSlotShape.write({ ...canvas, state: 'draw', turn }),
      );
    }
  });
}

async function firstVisit(page: Page): Promise<number> {
  await page.reload();
  await page.getByRole('button', { name: 'GROUPS', exact: true }).click();
  await page.getByText('YOUR GROUPS').waitFor();
  await page.waitForTimeout(2000);
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const play = page.getByRole('button', { name: /Night Owls.*PLAY$/ });
  const time = await play.evaluate(async (button: HTMLElement, count) => {
    const start = performance.now();
    button.click();
    // The buttons below the canvases.
    while (document.querySelectorAll('[data-route="/groupHomeScreen"] button[aria-pressed]').length < count)
      await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, canvases);
  await session.detach();
  return time;
}
