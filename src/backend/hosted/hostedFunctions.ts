import { type Functions as HostedFunctions, httpsCallable } from 'firebase/functions';
import type { Functions } from '../Backend';
import { fromText, toText } from '../shared/values';
import { answered } from './hostedError';

const callLimit = 60_000;

/** Times travel to functions and back in the form that they have on the local backend's line. */
export const hostedFunctions = (functions: HostedFunctions): Functions => ({
  call: async (name, data = null) => {
    const call = httpsCallable(functions, name, { timeout: callLimit });
    const answer = await answered(call(JSON.parse(toText(data))));
    return fromText(JSON.stringify(answer.data ?? null));
  },
});
