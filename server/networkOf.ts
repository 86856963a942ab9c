import type { IncomingMessage } from 'node:http';
import { isIP, isIPv6 } from 'node:net';

type Sender = Pick<IncomingMessage, 'headers'> & { readonly socket: { readonly remoteAddress?: string } };

const isThisComputer = (address: string) => /^(::1$|(::ffff:)?127\.)/.test(address);

/**
 * Returns the network that a request comes from. A single customer has at least 2^64 of the newer addresses, so for
 * these it is the first half.
 */
export function networkOf({ socket: { remoteAddress = '' }, headers }: Sender): string {
  // A proxy on this computer adds its client's address last. Earlier ones come from the client, who may invent them.
  const client = `${headers['x-forwarded-for'] ?? ''}`.split(',').at(-1)!.trim();
  const address = isThisComputer(remoteAddress) && isIP(client) ? client : remoteAddress;
  if (!isIPv6(address) || address.includes('.')) return address;
  const [start = '', end = ''] = address.split('::').map((part) => (part === '' ? [] : part.split(':')));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  return [...start, ...zeros, ...end].slice(0, 4).join(':');
}
