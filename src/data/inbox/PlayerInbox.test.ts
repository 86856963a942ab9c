import { filter, firstValueFrom, skip } from 'rxjs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { postGroupEvent, sendInboxMessage } from '../../../server/functions/groups/news';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { PlayerInbox } from './PlayerInbox';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test('inbox messages reach only their player, stay until deleted, and show in the chat as stored', async () => {
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const inbox = new PlayerInbox(phone.documents, uid);
  expect(await firstValueFrom(inbox.messages)).toEqual([]);
  const arrived = firstValueFrom(inbox.messages.pipe(skip(1)));
  server.services.commits.run((documents) => {
    sendInboxMessage(documents, uid, 'groupInvite', { groupId: 'g', invitedBy: 'b' });
    sendInboxMessage(documents, 'somebody', 'groupDeleted', { groupId: 'g', groupName: 'Owls' });
    const id = postGroupEvent(documents, 'g', 'groupStreakBroken', { streak: 4 });
    expect(documents.get(['groups', 'g', 'group_chat', id])).toMatchObject({ type: 51, streak: 4 });
  });
  const [news, ...others] = await arrived;
  expect([news, others]).toMatchObject([{ type: 'groupInvite', invitedBy: 'b', isComplete: true }, []]);
  expect(await inbox.deleteInboxItems([news!.id])).toBe(true);
  await firstValueFrom(inbox.messages.pipe(filter(({ length }) => length === 0)));
  inbox.close();
});
