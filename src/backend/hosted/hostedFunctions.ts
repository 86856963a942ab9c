import { type Functions as HostedFunctions, httpsCallable } from 'firebase/functions';
import type { Functions } from '../Backend';
import { BackendError } from '../BackendError';
import { fromText, toText } from '../shared/values';
import { answered } from './hostedError';

const callLimit = 60_000;

/** Times travel to functions and back in the form that they have on the local backend's line. */
export const hostedFunctions = (functions: HostedFunctions): Functions => ({
  call: async (name, data = null) => {
    const call = httpsCallable(functions, name, { timeout: callLimit });
    try {
      const answer = await answered(call(JSON.parse(toText(data))));
      return fromText(JSON.stringify(answer.data ?? null));
    } catch (error) {
      // This is how the client tells that nothing came back at all; a function that failed says so in capitals.
      if (!(error instanceof BackendError) || error.message !== 'internal') throw error;
      throw new BackendError('deadline-exceeded', `The function ${name} did not answer`);
    }
  },
});
