import type { Functions } from '../Backend';
import { BackendError } from '../BackendError';
import type { ServerConnection } from './ServerConnection';

const callLimit = 60_000;

export const serverFunctions = (connection: ServerConnection, playerId: () => string): Functions => ({
  call: async (name, data = null) => {
    try {
      return await connection.request('call', { name, data, player: playerId() }, { timeout: callLimit });
    } catch (error) {
      if (!(error instanceof BackendError) || error.code !== 'unavailable') throw error;
      throw new BackendError('deadline-exceeded', `The function ${name} did not answer`);
    }
  },
});
