import { nowMillis } from '../../backend/clock';
import { isQuest, rankPlayers, tierOfRank } from '../../data/groups/goalRules';
import { emptyGroup } from '../../records/groups/Group';
import { UiScreen } from '../../records/tracking';
import { type ClaimableGroupReward, GroupGoals } from '../../registry/contracts/GroupGoals';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { openGoal } from '../../services/groups/goalNavigation';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { TimerIcon } from '../../ui/CountdownLabel';
import { LongText } from '../../ui/frame/LongText';
import { PageHeader } from '../../ui/frame/PageHeader';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { showToast } from '../../ui/overlays/toasts';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { picture } from '../../ui/pictures/picture';
import { formatDurationShort, pluralize } from '../../ui/text';
import { isOver, useCountdown } from '../../ui/useCountdown';
import { trophyOf } from './goalPictures';
import styles from './RewardsPage.module.css';

const expiryOf = ({ message }: ClaimableGroupReward) => message.expiryTime.toMillis();
/** Undefined for a reward that has expired. */
const expiryText = (left: number) => (isOver(left) ? undefined : `Expires in ${formatDurationShort(left)}`);

/** Lists the rewards from all groups that the player can claim. */
export default function RewardsPage() {
  const rewards = useStream<readonly ClaimableGroupReward[] | undefined>(
    service(GroupGoals).claimableRewards,
    undefined,
  );
  const open = (rewards ?? []).map(expiryOf).filter((expiry) => expiry > nowMillis());
  const count = open.length;
  // Renders again when the next one expires.
  useCountdown(Math.min(...open), isOver);
  return (
    <ScreenBackground className={styles.page}>
      <PageHeader title="Rewards" subtitle={`${count} ${pluralize('Reward', count)} to be claimed`} />
      {rewards?.length === 0 && (
        <div className={styles.empty}>
          <img src={picture('pencilo')} alt="" />
          Win quests and races with your groups, and your rewards will be waiting here.
        </div>
      )}
      {rewards ? (
        <ul className={styles.grid}>
          {rewards.map((reward) => (
            <li key={reward.message.id}>
              <RewardCard reward={reward} />
            </li>
          ))}
        </ul>
      ) : (
        <LoadingSpinner />
      )}
    </ScreenBackground>
  );
}

function RewardCard({ reward }: { readonly reward: ClaimableGroupReward }) {
  const { message, goal } = reward;
  const { playerId } = service(OwnPlayer);
  const expiry = useCountdown(expiryOf(reward), expiryText);
  const rank = isQuest(goal)
    ? undefined
    : rankPlayers(goal).find((player) => player.playerId === playerId)?.rank;
  return (
    <article className={styles.card} data-old={!expiry || undefined}>
      <div className={styles.top}>
        <img src={picture(isQuest(goal) ? boxOf(goal.questTier) : trophyOf(tierOfRank(rank)))} alt="" />
        <h2>
          <LongText>{message.groupName}</LongText>
        </h2>
        <p>
          {isQuest(goal) ? 'Your group finished the quest!' : `You were ranked #${rank} in the weekly race!`}
        </p>
      </div>
      <div className={styles.bottom}>
        <DepthButton
          label="CLAIM"
          width={137}
          height={30}
          fontSize={16}
          disabled={!expiry}
          onTap={() => claimReward(reward)}
        />
        <small>
          {expiry && <TimerIcon size={15} />}
          {expiry ?? 'Expired'}
        </small>
      </div>
    </article>
  );
}

/** Opens the page on which the reward is collected. Also works after the player has left the group. */
async function claimReward({ message: { groupId, groupName }, goal }: ClaimableGroupReward): Promise<void> {
  try {
    const group = await service(GroupsService).getGroupCached(groupId);
    openGoal(group ?? { ...emptyGroup, id: groupId, name: groupName }, goal, UiScreen.rewardCenter);
  } catch (error) {
    console.error('The group of a reward cannot be read', error);
    showToast('This reward could not be opened. Please try again.');
  }
}
