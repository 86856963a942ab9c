import { createHash } from 'node:crypto';
import type { ProviderCredential } from '../../src/backend/Backend';
import { escapeHtml, page } from '../page';
import type { Services } from '../Services';
import type { ProviderIdentity } from './providerTokens';

type Provider = ProviderCredential['provider'];

const names: Readonly<Record<Provider, string>> = { 'facebook.com': 'Facebook', 'apple.com': 'Apple' };

const isProvider = (text: string | null): text is Provider => text !== null && Object.hasOwn(names, text);

/** Stand-in for a provider's sign-in page, where people type their name. The same name is the same person. */
export function providerPage(services: Services, query: URLSearchParams, form: URLSearchParams): string {
  const provider = query.get('provider');
  if (!isProvider(provider)) return page('Sign in', '<p>There is no such provider.</p>');
  if (!services.hasStandIn) return page(`Sign in with ${names[provider]}`, notHere);
  const name = form.get('name')?.trim().slice(0, 80);
  if (!name) return askWho(services, provider);
  const email = form.get('email')?.trim().slice(0, 200);
  const identity: ProviderIdentity = {
    provider,
    subject: subjectOf(provider, name),
    name,
    friends: form.getAll('friend').slice(0, 500),
    ...(email && { email }),
  };
  return handOver(services.providerTokens.issue(identity, query.get('nonce') ?? undefined));
}

const cancel = `<button type="button" class="quiet" id="cancel">Cancel</button>
    <script>
      document.getElementById('cancel').onclick = () => parent.postMessage({ token: '' }, '*');
    </script>`;

const notHere = `<p>You can’t sign in this way here, but you can play as a guest.</p>${cancel}`;

/** Returns an id for a name. It has only digits, like the ids of real providers. */
function subjectOf(provider: Provider, name: string): string {
  const digest = createHash('sha256').update(`${provider} ${name.toLowerCase()}`).digest();
  return String(digest.readBigUInt64BE() % 10n ** 16n).padStart(16, '1');
}

function askWho({ accounts }: Services, provider: Provider): string {
  const people = provider === 'facebook.com' ? accounts.peopleOf(provider) : [];
  const friends = people.map(
    ({ subject, name }) =>
      `<label class="choice"><input type="checkbox" name="friend" value="${escapeHtml(subject)}"> ${escapeHtml(name)}</label>`,
  );
  return page(
    `Sign in with ${names[provider]}`,
    `<p>This page stands in for ${names[provider]}. Enter any name. The next time, the same name opens the same account.</p>
    <form method="post">
      <label>Your name <input name="name" required maxlength="80" autocomplete="name" autofocus></label>
      <label>E-mail (optional) <input name="email" type="email" maxlength="200" autocomplete="email"></label>
      ${friends.length > 0 ? `<fieldset><legend>Your friends</legend>${friends.join('')}</fieldset>` : ''}
      <button>Continue</button>
      ${cancel}
    </form>`,
  );
}

/** Sends the token to the game. Safe, since only the game that asked for it knows the nonce. */
function handOver(token: string): string {
  return page(
    'Welcome',
    `<p>One moment …</p><script>parent.postMessage({ token: '${token}' }, '*');</script>`,
  );
}
