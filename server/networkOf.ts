import { isIPv6 } from 'node:net';

/**
 * Returns the network of an address. A single customer has at least 2^64 of the newer addresses, so for these it is the
 * first half.
 */
export function networkOf(address = ''): string {
  if (!isIPv6(address) || address.includes('.')) return address;
  const [start = '', end = ''] = address.split('::').map((part) => (part === '' ? [] : part.split(':')));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  return [...start, ...zeros, ...end].slice(0, 4).join(':');
}
