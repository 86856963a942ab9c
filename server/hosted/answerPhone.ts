import { BackendError } from '../../src/backend/BackendError';
import { isId } from '../../src/backend/shared/ids';
import type { HostedAnswer } from '../../src/backend/shared/protocol';
import { toText } from '../../src/backend/shared/values';
import { refuse } from '../documents/checks';
import { commitAs } from '../documents/commitAs';
import { refusalText } from '../errorText';
import { openMessage, readRequest } from '../requests';
import type { HostedCommits } from './HostedCommits';

const mostRequests = 100;

/** Carries out what a phone sends, in its order. The answers are texts, as on the local backend's line. */
export async function answerPhone(
  commits: HostedCommits,
  playerId: string,
  sent: unknown,
): Promise<string[]> {
  const { version, requests } = (sent ?? {}) as { version?: unknown; requests?: unknown };
  const texts = Array.isArray(requests) ? requests.slice(0, mostRequests) : [];
  const answers: string[] = [];
  for (const text of texts) {
    let id: string | undefined;
    let answer: HostedAnswer;
    try {
      const message = openMessage(String(text));
      id = message.id;
      // Its receipt is named after it.
      if (!isId(id)) refuse('Not the id of a request');
      answer = { id, ...(await carryOut(commits, playerId, readRequest(message))) };
    } catch (error) {
      answer = { id, error: refusalText(error, Number(version)) };
    }
    answers.push(toText(answer));
    // Later ones may rely on this one; the phone sends all of them again.
    if (answer.error?.code === 'unavailable') break;
  }
  return answers;
}

async function carryOut(
  commits: HostedCommits,
  playerId: string,
  [name, request]: ReturnType<typeof readRequest>,
): Promise<Pick<HostedAnswer, 'result' | 'isStored'>> {
  const { answer, isStored } = await commits.run<unknown>(
    ({ commit, functions }) => {
      if (name === 'call') return functions.call(request.name, playerId, request.data, commit);
      if (name === 'commit') return commitAs(playerId, request, commit, commits.game.rules);
      throw new BackendError('invalid-argument', 'The project does this by itself');
    },
    { playerId, requestId: request.id, isQuestion: name === 'call' },
  );
  return { result: answer ?? null, isStored };
}
