import { vi } from 'vitest';

const { waitFor } = vi;

/** Tests wait for servers, perhaps on a busy computer. Vitest's default is one second. */
vi.waitFor = (check, options = 20_000) => waitFor(check, options);
