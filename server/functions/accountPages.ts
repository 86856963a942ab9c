import type { DocumentPath, Filter, StoredMap } from '../../src/backend/Documents';
import { toText } from '../../src/backend/shared/values';
import type { OpenCommit } from '../documents/Commits';
import { escapeHtml, page } from '../page';
import type { FunctionTopic, PageAnswer, PageRequest } from './Functions';

/** Pages on which players ask for a copy of their data, or for the end of their account. */

const deletionPath = (playerId: string) => ['deletion_requests', playerId];

const playerOf = ({ accounts, query }: PageRequest) => accounts.proofs.read(query.get('t') ?? '')?.playerId;

function requestPage(request: PageRequest): PageAnswer {
  const playerId = playerOf(request);
  if (!playerId) return expired;
  const isDeletion = request.query.get('action') === 'del';
  return { body: isDeletion ? deletion(request, playerId) : copyOffer(request) };
}

const expired: PageAnswer = {
  status: 403,
  body: page('This page has expired', '<p>Close it and open it again from the game.</p>'),
};

function copyOffer({ query }: PageRequest): string {
  const address = `data_copy?${new URLSearchParams({ t: query.get('t') ?? '' })}`;
  return page(
    'Your data',
    `<p>Here is a copy of everything that is stored about you: your profile, progress and purse, your games, your
    drawings and your messages.</p>
    <p><a class="button" href="${escapeHtml(address)}" download="scrawlix-me-data.json">Download</a></p>`,
  );
}

/** A suspension that somebody else ordered is not lifted here. */
function deletion({ documents, method, form }: PageRequest, playerId: string): string {
  const request = deletionPath(playerId);
  const user = ['users', playerId];
  const isAsked = documents.get(request) !== undefined;
  if (method === 'POST' && documents.get(user)) {
    if (form.get('answer') === 'delete' && !isAsked) {
      const wasSuspended = documents.get(user)?.suspended === true;
      documents.set(request, { playerId, askedAt: documents.now, wasSuspended });
      documents.update(user, [[['suspended'], true]]);
    } else if (form.get('answer') === 'keep' && isAsked) {
      documents.update(user, [[['suspended'], documents.get(request)?.wasSuspended === true]]);
      documents.delete(request);
    }
  }
  return documents.get(request)
    ? page(
        'Your account will be deleted',
        `<p>Until then nobody can find you in the game. You can still change your mind.</p>
        <form method="post"><button name="answer" value="keep">Keep my account</button></form>`,
      )
    : page(
        'Delete your account?',
        `<p>Your profile, your progress, your purse and your drawings will be lost for ever.</p>
        <form method="post"><button name="answer" value="delete">Delete my account</button></form>`,
      );
}

function dataCopy(request: PageRequest): PageAnswer {
  const playerId = playerOf(request);
  if (!playerId) return expired;
  return { type: 'application/json', body: toText(copyOf(request.documents, playerId)) };
}

function copyOf(documents: OpenCommit, playerId: string): Record<string, unknown> {
  const own = (path: DocumentPath) => documents.get(path) ?? null;
  const all = (collection: string[], field: string, is: Filter['is']): StoredMap[] =>
    documents
      .query({ collection, where: [{ field: [field], is, value: playerId }] })
      .map(({ id, data }) => ({ ...data, id }));
  const games = all(['games_v1'], 'players', 'array-contains');
  return {
    profile: own(['users', playerId]),
    progress: own(['private_user', playerId]),
    purse: own(['inventory', playerId]),
    games,
    messages: games.flatMap(({ id }) => all(['games_v1', String(id), 'chat'], 'm_from', '==')),
    drawings: all(['drawings_v3'], 'pid', '=='),
  };
}

export const accountPages: FunctionTopic = {
  pages: { '/data/request': requestPage, '/data/data_copy': dataCopy },
};
