import type { Functions } from '../../backend/Backend';
import type { WriteMap } from '../../backend/Documents';
import {
  asFields,
  type Fields,
  optional,
  readBoolean,
  readList,
  readMap,
  readText,
} from '../../records/fields';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { readUserData, type UserData } from '../../records/UserData';
import { presenceShape, type UserPresenceData } from '../../records/UserPresenceData';
import { callForFields } from './callForFields';

/** A player in the response of a backend function. */
export interface FriendEntry {
  /** The player's Facebook id, if known. */
  readonly fbId?: string;
  readonly userData: UserData;
  readonly presence: UserPresenceData;
}

export interface FriendListResult {
  readonly success: boolean;
  readonly data: readonly FriendEntry[];
  readonly error?: string;
}

export const playerOfEntry = ({ userData, presence }: FriendEntry): PlayerRecord => ({
  user: userData,
  presence,
});

function readFriendEntry(value: unknown): FriendEntry {
  const fields = asFields(value, 'entry');
  return {
    fbId: optional(fields, 'fbId', readText, undefined),
    userData: readUserData(readMap(fields, 'userData')),
    presence: presenceShape.read(readMap(fields, 'presence')),
  };
}

function readFriendListResult(fields: Fields): FriendListResult {
  return {
    success: readBoolean(fields, 'success'),
    data: readList(fields, 'data').map(readFriendEntry),
    error: optional(fields, 'error', readText, undefined),
  };
}

/** Backend functions that find players. If a call fails, they return an empty result. */
export class PlayerCallables {
  constructor(private readonly functions: Functions) {}

  recommendedFriends(request: {
    fbFriends?: readonly string[];
    excludes: readonly string[];
    count: number;
  }): Promise<readonly FriendEntry[]> {
    const { fbFriends = [], excludes, count } = request;
    return this.list('recommendedFriends', { fbFriends: [...fbFriends], excludes: [...excludes], count });
  }

  fbFriends(fbIds: readonly string[]): Promise<readonly FriendEntry[]> {
    return this.list('fbFriends', { fbIds: [...fbIds] });
  }

  searchPlayers(name: string): Promise<readonly FriendEntry[]> {
    return this.list('searchPlayers', { name, limit: 10 });
  }

  /** Returns a short-lived token; "" if the call fails. */
  async complianceToken(): Promise<string> {
    const answer = await callForFields(this.functions, 'complianceToken', {});
    return answer?.success === true && typeof answer.token === 'string' ? answer.token : '';
  }

  private async list(name: string, request: WriteMap): Promise<readonly FriendEntry[]> {
    const answer = await callForFields(this.functions, name, request);
    if (!answer) return [];
    const { success, data } = readFriendListResult(answer);
    return success ? data : [];
  }
}
