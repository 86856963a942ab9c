import { Bubble } from '../../chat/Bubble';
import type { MessageKinds } from '../../chat/MessageKind';
import { textHeight } from '../../chat/textHeight';
import { useNamesInText } from '../../chat/useNames';
import type { GroupChatMessage } from '../../records/groups/GroupChatMessage';
import { censorText } from '../../services/profanity';
import { picture } from '../../ui/pictures/picture';
import { isolateName, pluralize } from '../../ui/text';
import { likedDrawingText, raceText } from './groupChatTexts';
import { groupDrawingNews } from './groupDrawingNews';
import { groupEvent } from './groupEvent';
import styles from './groupNews.module.css';
import { Ground, groupPrizeNews, NumberedCanvas, QuestBox, RaceCup } from './groupPrizeNews';
import { RewardExpiry } from './RewardExpiry';

const medals = {
  1: 'groups/chat_1st_guesser_img',
  2: 'groups/chat_2st_guesser_img',
} as const;
const medalOf = (position: number) => medals[position as keyof typeof medals];

const isOrAre = (name: string) => (name === 'You' ? 'You are' : `${name} is`);

/** The kinds of messages in a group's chat. */
export const groupMessages: MessageKinds<GroupChatMessage> = {
  text: {
    tab: 'chat',
    height: ({ text, replyToMessageId }) => textHeight(text, replyToMessageId !== undefined),
    quote: ({ senderId, text }) => ({ senderId, text: censorText(text) }),
    View: ({ item }) => (
      <Bubble item={item} senderId={item.message.senderId} replyToId={item.message.replyToMessageId} canReply>
        <p data-written>{censorText(item.message.text)}</p>
      </Bubble>
    ),
  },
  groupDrawingLiked: {
    tab: 'chat',
    height: () => 114,
    View: ({ item }) => {
      const { senderId, players, replyToMessageId } = item.message;
      // The text names at most two players.
      const nameOf = useNamesInText([senderId, ...players.slice(0, 2)]);
      return (
        <Bubble item={item} senderId={senderId} replyToId={replyToMessageId}>
          <span className={styles.like}>
            <img src={picture('card_like_filled_icon')} alt="" />
            {likedDrawingText(senderId, players, nameOf)}
          </span>
        </Bubble>
      );
    },
  },

  groupCreated: groupEvent({
    playersOf: (_, { creator }) => [creator],
    text: ({ name }, nameOf, { creator }) => `${nameOf(creator)} created the group "${isolateName(name)}"`,
  }),
  groupPlayerAdded: groupEvent({
    playersOf: ({ inviterId, inviteeId }) => [inviterId, inviteeId],
    text: ({ inviterId, inviteeId }, nameOf) =>
      `${nameOf(inviterId)} added ${nameOf(inviteeId).replace(/^You$/, 'you')} to the group`,
  }),
  groupPlayerJoined: groupEvent({
    playersOf: ({ playerId }) => [playerId],
    text: ({ playerId }, nameOf) => `${nameOf(playerId)} joined the group`,
  }),
  groupPlayerPromotedToOwner: groupEvent({
    playersOf: ({ playerId }) => [playerId],
    text: ({ playerId }, nameOf) => `${isOrAre(nameOf(playerId))} the new owner of the group`,
  }),
  groupPlayerPromotedToModerator: groupEvent({
    playersOf: ({ playerId }) => [playerId],
    text: ({ playerId }, nameOf) => `${isOrAre(nameOf(playerId))} now a moderator`,
  }),
  groupPlayerLeft: groupEvent({
    playersOf: ({ playerId }) => [playerId],
    text: ({ playerId }, nameOf) => `${nameOf(playerId)} left the group`,
  }),
  groupPlayerKicked: groupEvent({
    playersOf: ({ playerId, kickerId }) => [playerId, kickerId],
    text: ({ playerId, kickerId }, nameOf) => {
      const kicker = nameOf(kickerId);
      return `${kicker} ${kicker === 'You' ? 'removed' : 'has removed'} ${nameOf(playerId)} from the group`;
    },
  }),
  groupDetailsUpdated: groupEvent({
    playersOf: ({ playerId }) => [playerId],
    text: ({ playerId, detail, name = '' }, nameOf) => {
      const who = nameOf(playerId);
      return detail === 'name'
        ? `${who} changed the group name to "${isolateName(name)}"`
        : `${who} updated the group ${detail}`;
    },
  }),
  groupStreakBroken: groupEvent({
    text: ({ streak }) => `The group streak of "${streak}" has been broken`,
  }),

  drawingSent: groupDrawingNews({
    text: ({ senderId }, nameOf, playerId) =>
      senderId === playerId ? 'You sent a drawing to the group' : `${nameOf(senderId)} sent a drawing!`,
  }),
  guess: groupDrawingNews({
    actorOf: ({ guesserId }) => guesserId,
    badgeOf: ({ position }) => medalOf(position),
    text: ({ senderId, guesserId }, nameOf, playerId) => {
      if (senderId === playerId) return `${nameOf(guesserId)} guessed your drawing!`;
      const end = guesserId === playerId ? '!' : '';
      return `${nameOf(guesserId)} guessed ${nameOf(senderId)}'s drawing${end}`;
    },
  }),
  attemptedGuess: groupDrawingNews({
    actorOf: ({ guesserId }) => guesserId,
    pointsOf: ({ points }) => points,
    isHidden: true,
    text: ({ senderId, guesserId }, nameOf, playerId) =>
      `${nameOf(guesserId)} failed to guess ${senderId === playerId ? 'your' : `${nameOf(senderId)}’s`} drawing`,
  }),
  drawingExpire: groupDrawingNews({
    badgeOf: () => 'groups/chat_expired_img',
    text: ({ senderId }, nameOf, playerId) =>
      `${senderId === playerId ? 'Your' : `${nameOf(senderId)}'s`} drawing has expired!`,
  }),
  drawingFail: groupDrawingNews({
    badgeOf: () => 'groups/chat_noguess_img',
    text: ({ senderId }, nameOf, playerId) =>
      `Nobody guessed ${senderId === playerId ? 'your' : `${nameOf(senderId)}'s`} drawing`,
  }),

  newCanvasAdded: groupPrizeNews({
    playersOf: ({ senderId }) => [senderId],
    icon: 'groups/chat_drawing_img',
    media: ({ canvasDrawings }) => (
      <Ground>
        <NumberedCanvas number={canvasDrawings} />
      </Ground>
    ),
    text: ({ senderId }, nameOf, playerId) =>
      `${nameOf(senderId)} added a new canvas to the group${senderId === playerId ? '!' : ''}`,
  }),
  questStarted: groupPrizeNews({
    media: ({ tier }) => <QuestBox tier={tier} />,
    text: () => 'Group Quest has commenced',
  }),
  questGoalNotAchieved: groupPrizeNews({
    media: ({ tier }) => <QuestBox tier={tier} mark="missed" />,
    text: () => 'Group Quest has concluded. Goal could not be reached',
  }),
  questCompleted: groupPrizeNews({
    media: ({ tier }) => <QuestBox tier={tier} mark="reached" />,
    text: ({ rewardedPlayers }, _, playerId) =>
      rewardedPlayers.includes(playerId)
        ? 'Group Quest completed. Collect your reward!'
        : 'Group Quest has been completed. Contribute next time to earn rewards',
    below: (message, playerId) =>
      message.rewardedPlayers.includes(playerId) && <RewardExpiry message={message} />,
  }),
  questCanvasAdded: groupPrizeNews({
    media: ({ count }) => (
      <Ground image="chat_card_quest_bg">
        <NumberedCanvas number={count} />
      </Ground>
    ),
    text: ({ count, canvasDrawings }) =>
      `${count} new ${pluralize('canvas', count)} for ${canvasDrawings} drawings has been awarded to the group`,
  }),
  weeklyRaceStarted: groupPrizeNews({
    media: () => <RaceCup />,
    text: () => 'Weekly Race has commenced',
  }),
  weeklyRaceCompleted: groupPrizeNews({
    playersOf: ({ topRankHolders }) => topRankHolders.slice(0, 1),
    media: () => <RaceCup />,
    text: ({ topRankHolders }, nameOf, playerId) => raceText(topRankHolders, nameOf, playerId),
  }),
};
