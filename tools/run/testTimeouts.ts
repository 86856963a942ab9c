import { vi } from 'vitest';

const { waitFor } = vi;

/** Tests wait for servers, and may run on a busy computer. By itself Vitest gives up after a second. */
vi.waitFor = (check, options = 20_000) => waitFor(check, options);
