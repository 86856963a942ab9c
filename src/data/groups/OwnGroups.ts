import {
  catchError,
  concatMap,
  EMPTY,
  firstValueFrom,
  type MonoTypeOperatorFunction,
  map,
  type Observable,
  ReplaySubject,
  shareReplay,
  takeUntil,
} from 'rxjs';
import { isNetworkFailure } from '../../backend/BackendError';
import { nowMillis } from '../../backend/clock';
import type { Group } from '../../records/groups/Group';
import type { GroupInvite } from '../../records/groups/GroupMember';
import type { GroupInvitation } from '../../registry/contracts/GroupsService';
import { week } from '../../state/durations';
import { tryUntilDone } from '../../state/tryUntilDone';
import type { GroupsRepository } from './GroupsRepository';

/** Invitations expire after a week. */
export const isOpenInvite = ({ invitedAt }: Pick<GroupInvite, 'invitedAt'>): boolean =>
  nowMillis() - invitedAt.toMillis() < week;

/** The player's groups and invitations. Watched from the first subscription until the player signs out. */
export class OwnGroups {
  private readonly closed = new ReplaySubject<void>(1);
  private isClosed = false;
  private known: readonly Group[] = [];
  private invited: readonly GroupInvitation[] = [];

  readonly groups: Observable<readonly Group[]>;
  readonly invitations: Observable<readonly GroupInvitation[]>;

  constructor(private readonly repository: GroupsRepository) {
    this.groups = repository.watchOwnGroups('memberIds').pipe(
      map((groups) => {
        this.known = groups;
        return groups;
      }),
      this.keep(),
    );
    this.invitations = repository.watchOwnGroups('invitedIds').pipe(
      concatMap((groups) => this.readInvitations(groups)),
      this.keep(),
    );
  }

  close(): void {
    this.isClosed = true;
    this.closed.next();
  }

  find(groupId: string): Group | undefined {
    return this.known.find(({ id }) => id === groupId);
  }

  inviterIn(groupId: string): string {
    return this.invited.find(({ group }) => group.id === groupId)?.invite.invitedBy ?? '';
  }

  loaded(): Promise<readonly Group[]> {
    return firstValueFrom(this.groups, { defaultValue: [] });
  }

  private keep<Value>(): MonoTypeOperatorFunction<Value> {
    return (source) =>
      source.pipe(
        catchError((error) => {
          console.error('The groups cannot be followed', error);
          return EMPTY;
        }),
        takeUntil(this.closed),
        shareReplay(1),
      );
  }

  /** Reads the details of new invitations only. */
  private async readInvitations(groups: readonly Group[]): Promise<readonly GroupInvitation[]> {
    const found = await Promise.all(
      groups.map(async (group) => {
        const known = this.invited.find((invitation) => invitation.group.id === group.id)?.invite;
        const invite = known ?? (await this.readInvite(group.id));
        return invite && isOpenInvite(invite) ? [{ group, invite }] : [];
      }),
    );
    this.invited = found.flat().sort((one, other) => other.invite.invitedAt.compare(one.invite.invitedAt));
    return this.invited;
  }

  /** Waits for a connection: the invitations are read again only when one of their groups changes. */
  private async readInvite(groupId: string) {
    try {
      return await tryUntilDone(
        () => this.repository.fetchInvite(groupId),
        () => !this.isClosed,
        isNetworkFailure,
      );
    } catch (error) {
      console.error(`The invitation to ${groupId} cannot be read`, error);
      return undefined;
    }
  }
}
