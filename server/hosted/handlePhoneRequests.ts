import { BackendError } from '../../src/backend/BackendError';
import { isId } from '../../src/backend/shared/ids';
import { type ErrorText, type HostedResponse, rulesVersion } from '../../src/backend/shared/protocol';
import { toText } from '../../src/backend/shared/values';
import { cancelRequest } from '../documents/Commits';
import { refuse } from '../documents/checks';
import { commitAs } from '../documents/commitAs';
import { refusalText } from '../errorText';
import { openMessage, readRequest } from '../requests';
import type { HostedCommits } from './HostedCommits';

const maxRequests = 100;
/**
 * Milliseconds after which no further request is started, and after which a single one is given up. Phones wait a
 * minute for the whole response and then send the rest again.
 */
const maxBatchTime = 15_000;
const maxRequestTime = 40_000;

/** Processes a phone's requests in order. The responses are texts, as on the local backend's connection. */
export async function handlePhoneRequests(
  commits: HostedCommits,
  playerId: string,
  sent: unknown,
): Promise<string[]> {
  const { version, requests, isAgain } = (sent ?? {}) as Readonly<Record<string, unknown>>;
  const texts = Array.isArray(requests) ? requests.slice(0, maxRequests) : [];
  const refusalOf = (error: unknown) => refusalText(error, Number(version));
  const answers: string[] = [];
  const begun = Date.now();
  for (const text of texts) {
    if (Date.now() - begun > maxBatchTime) break;
    let id: string | undefined;
    let answer: HostedResponse;
    try {
      const message = openMessage(String(text));
      id = message.id;
      // The id becomes part of the receipt's path.
      if (!isId(id)) refuse('Not the id of a request');
      // Not counted for a phone with a newer version, which waits until this backend is updated.
      if (isAgain && message.op !== 'strike' && !(Number(version) > rulesVersion)) {
        await commits.countTry(playerId, id);
      }
      const request = readRequest(message, playerId);
      answer = { id, ...(await inTime(carryOut(commits, playerId, request, refusalOf))) };
    } catch (error) {
      answer = { id, error: refusalOf(error) };
    }
    answers.push(toText(answer));
    // Later requests may depend on this one, and the phone sends all of them again.
    if (answer.error?.code === 'unavailable') break;
  }
  return answers;
}

async function inTime<Answer>(work: Promise<Answer>): Promise<Answer> {
  let timer: NodeJS.Timeout | undefined;
  const tooLong = new Promise<never>((_resolve, reject) => {
    const error = new BackendError('unavailable', 'This takes too long');
    timer = setTimeout(() => reject(error), maxRequestTime);
  });
  try {
    return await Promise.race([work, tooLong]);
  } finally {
    clearTimeout(timer);
  }
}

async function carryOut(
  commits: HostedCommits,
  playerId: string,
  [name, request]: ReturnType<typeof readRequest>,
  refusalOf: (error: unknown) => ErrorText,
): Promise<Pick<HostedResponse, 'result' | 'isStored'>> {
  const { answer, isStored } = await commits.run<unknown>(
    ({ commit, functions }) => {
      if (name === 'call') return functions.call(request.name, playerId, request.data, commit);
      if (name === 'commit') {
        // What is asked for in one run is loaded together, but `commitAs` stops at the first document that it lacks.
        for (const [path] of request.reads) commit.get(path);
        for (const { path } of request.writes) commit.get(path);
        return commitAs(playerId, request, commit, commits.game.rules);
      }
      if (name === 'strike') return cancelRequest();
      throw new BackendError('invalid-argument', 'The project does this by itself');
    },
    { playerId, requestId: request.id, refusalOf, isQuestion: name === 'call' },
  );
  return { result: answer ?? null, isStored };
}
