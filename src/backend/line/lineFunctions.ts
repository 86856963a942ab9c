import type { Functions } from '../Backend';
import { BackendError } from '../BackendError';
import type { Line } from './Line';

const callLimit = 60_000;

export const lineFunctions = (line: Line): Functions => ({
  call: async (name, data = null) => {
    try {
      return await line.request('call', { name, data }, { patience: callLimit });
    } catch (error) {
      if (!(error instanceof BackendError) || error.code !== 'unavailable') throw error;
      throw new BackendError('deadline-exceeded', `The function ${name} did not answer`);
    }
  },
});
