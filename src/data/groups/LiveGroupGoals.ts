import { catchError, combineLatest, map, type Observable, of, switchMap } from 'rxjs';
import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { documentPath } from '../../records/documentPath';
import type { GroupReward } from '../../records/groups/GroupReward';
import type { InboxMessage } from '../../records/groups/InboxMessage';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import type { ClaimableGroupReward, CollectOutcome, GroupGoals } from '../../registry/contracts/GroupGoals';
import type { InboxService } from '../../registry/contracts/InboxService';
import type { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { inTime } from '../../state/waits';
import { openCollection } from '../openCollection';
import { liveDocument, liveQuery, SharedStreams } from '../streams';
import { type Goal, hasUnclaimedReward, isQuest } from './goalRules';
import { paidContentsOf } from './groupRewards';

export interface LiveGroupGoalsOptions {
  readonly playerId: string;
  readonly documents: Documents;
  readonly inbox: Pick<InboxService, 'messages'>;
  readonly progression: Pick<LevelProgressionService, 'grantRewards'>;
  readonly now?: () => Timestamp;
}

/** Numbers of quests and races that can have an uncollected reward. */
const latestQuests = 10;
const latestRaces = 2;
/**
 * Milliseconds to wait for the backend's response. After that the reward counts as collected, as an offline write is
 * sent later.
 */
const confirmTimeout = 3000;

const latest = (limit: number) => ({ orderBy: [{ field: ['startTime'], descending: true }], limit }) as const;

export class LiveGroupGoals implements GroupGoals {
  private readonly quests: SharedStreams<readonly Quest[]>;
  private readonly races: SharedStreams<readonly WeeklyRace[]>;
  readonly claimableRewards: Observable<readonly ClaimableGroupReward[]>;

  constructor(private readonly options: LiveGroupGoalsOptions) {
    const { documents, inbox } = options;
    this.quests = new SharedStreams((id) =>
      liveQuery(openCollection(documents, 'groups/quest', id), latest(latestQuests)),
    );
    this.races = new SharedStreams((id) =>
      liveQuery(openCollection(documents, 'groups/weeklyRace', id), latest(latestRaces)),
    );
    this.claimableRewards = inbox.messages.pipe(
      map((messages) => messages.filter(isReward).sort((one, other) => other.time.compare(one.time))),
      switchMap((messages) =>
        messages.length > 0 ? combineLatest(messages.map((message) => this.claimable(message))) : of([]),
      ),
      map((found) => found.flat()),
    );
  }

  close(): void {
    this.quests.close();
    this.races.close();
  }

  questsStream = (groupId: string): Observable<readonly Quest[]> => this.quests.of(groupId);
  racesStream = (groupId: string): Observable<readonly WeeklyRace[]> => this.races.of(groupId);

  async collectReward(groupId: string, goal: Goal): Promise<CollectOutcome> {
    const { playerId, progression, now = Timestamp.now } = this.options;
    if (!hasUnclaimedReward(goal, playerId)) return 'over';
    const reward = await this.fetchReward(groupId, goal).catch((error) => {
      console.error('A reward cannot be read', error);
    });
    if (!reward) return 'failed';
    if (reward.expireAt.compare(now()) <= 0) return 'over';
    const collected = { result: { rewardedPlayers: { [playerId]: true } } };
    const stored = progression.grantRewards([paidContentsOf(reward)], 'groupReward', (batch) =>
      isQuest(goal)
        ? batch.update(documentPath('groups/quest', groupId, goal.questId), collected)
        : batch.update(documentPath('groups/weeklyRace', groupId, goal.raceId), collected),
    );
    const isGranted = (await inTime(confirmTimeout, stored)) ?? true;
    if (isGranted) return reward;
    // Either another phone has collected the reward first, or the backend has failed and the reward is still there.
    return (await this.isWaiting(groupId, goal)) ? 'failed' : 'over';
  }

  private async isWaiting(groupId: string, goal: Goal): Promise<boolean> {
    const { documents, playerId } = this.options;
    try {
      const stored = isQuest(goal)
        ? await openCollection(documents, 'groups/quest', groupId).get(goal.questId)
        : await openCollection(documents, 'groups/weeklyRace', groupId).get(goal.raceId);
      return stored !== undefined && hasUnclaimedReward(stored, playerId);
    } catch {
      return true;
    }
  }

  async fetchReward(groupId: string, goal: Goal): Promise<GroupReward | undefined> {
    if (isQuest(goal)) return goal.result?.playerReward;
    const { documents, playerId } = this.options;
    const claims = openCollection(documents, 'groups/weeklyRace/rewards', groupId, goal.raceId);
    return (await claims.get(playerId))?.data;
  }

  private claimable(message: RewardMessage): Observable<readonly ClaimableGroupReward[]> {
    const { documents, playerId } = this.options;
    const goals: Observable<Goal | undefined> =
      message.type === 'questReward'
        ? liveDocument(openCollection(documents, 'groups/quest', message.groupId), message.questId)
        : liveDocument(openCollection(documents, 'groups/weeklyRace', message.groupId), message.raceId);
    return goals.pipe(
      map((goal) => (goal && hasUnclaimedReward(goal, playerId) ? [{ message, goal }] : [])),
      catchError(() => of([])),
    );
  }
}

type RewardMessage = ClaimableGroupReward['message'];

const isReward = (message: InboxMessage): message is InboxMessage & RewardMessage =>
  message.isComplete && (message.type === 'questReward' || message.type === 'weeklyRaceReward');
