import { type ComponentType, useEffect } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { prepareSharing } from '../../device/shareText';
import { EventTitle } from '../../events/EventImage';
import { openEvent } from '../../events/eventNavigation';
import { startRandomMatch } from '../../games/startRandomMatch';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { PlayerAvatar, type PlayerAvatarProps } from '../../profile/PlayerAvatar';
import { usePlayerName } from '../../profile/PlayerName';
import { PlayerPhoto, useIsOnline } from '../../profile/PlayerPhoto';
import { IconAvatar } from '../../profile/SpecialAvatars';
import { type EventEntry, isRiddle } from '../../records/events/EventRecord';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { connectFacebook } from '../../services/account/linkFacebook';
import { openGame, startGameWithPlayer } from '../../services/games/gameNavigation';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { inviteFriends } from '../../services/links/invitations';
import { turnOnNotifications } from '../../services/notifications/notificationPermission';
import { useBloc } from '../../state/useBloc';
import { LongText } from '../../ui/frame/LongText';
import { appNavigator } from '../../ui/navigation/Navigator';
import { picture, smallPicture } from '../../ui/pictures/picture';
import { ellipsize, isolateName } from '../../ui/text';
import type { HomeCard, HomeCardOf, HomeCardType } from './HomeCard';
import { HomeCardsKey } from './HomeCards';
import { HomeCardView } from './HomeCardView';
import styles from './HomeCardView.module.css';

const guessRush = [['#12A150', '#00571E', '#004012'], 'guessrush_home_ban'] as const;
const riddles = [['#7B3FF2', '#3A0C9E', '#470DAB'], 'riddle_home_ban'] as const;
const violet = ['#8A4DFF', '#4C22C9', '#32128F'] as const;

const views: { readonly [Kind in HomeCardType]: ComponentType<HomeCardOf<Kind>> } = {
  yourTurnDraw: ({ game }) => (
    <YourTurnCard
      game={game}
      colors={['#6731ED', '#27E5FF', '#4614C0']}
      title={'Your turn to\nDraw'}
      button="DRAW"
      image="newhome_ban_draw_img"
    />
  ),
  yourTurnGuess: ({ game }) => (
    <YourTurnCard
      game={game}
      colors={['#F75F93', '#EDB431', '#D0840A']}
      title={'Your turn to\nGuess'}
      button="GUESS"
      image="newhome_ban_guess_img"
    />
  ),
  chatWithPlayer: ChatCard,
  randomMatch: RandomMatchCard,
  newOpponentOnline: OpponentOnlineCard,
  newOpponentOffline: ({ player }) => (
    <HomeCardView
      colors={['#932475', '#BD208E', '#78145C']}
      tag="RECOMMENDED"
      title={'Recommended\nFriend'}
      button="PLAY"
      onTap={() => startGameWithPlayer(player, 'recommended')}
    >
      <span className={styles.single}>
        <Face playerId={player.user.id} size={90} source="recommended" />
      </span>
    </HomeCardView>
  ),
  turnOnNotification: () => (
    <HomeCardView
      colors={['#790943', '#BD2095', '#640C4C']}
      tag="NOTIFICATION"
      title={'Turn on\nNotification'}
      pile="notifications"
      button="TURN ON"
      onTap={turnOnNotifications}
    >
      <img className={styles.picture} src={picture('newhome_ban_noti_img')} alt="" />
    </HomeCardView>
  ),
  inviteFriend: InviteCard,
  signInWithFacebook: () => (
    <HomeCardView
      colors={['#2F7BFF', '#1557D6', '#0D3E9E']}
      title={'Play with friends\non Facebook'}
      pile="facebook"
      button="CONNECT NOW"
      onTap={connectFacebook}
      isWide
    >
      <img className={styles.badge} src={picture('facebook_icn')} alt="" />
    </HomeCardView>
  ),
  scrawlixEventCard: EventCard,
  discoverGroup: () => (
    <HomeCardView
      colors={violet}
      tag="GROUP GAME"
      title={'Draw & Guess\nin Groups'}
      pile="discoverGroup"
      button="EXPLORE"
      onTap={() => {
        service(HomeCardsKey).use('discoverGroup');
        void appNavigator.push('/joinGroups', []);
      }}
    >
      <span className={styles.groups}>
        {['#FC33FF', '#FF9100', '#00AEFF'].map((color) => (
          <span
            key={color}
            style={{
              backgroundColor: color,
              backgroundImage: `url("${picture('groups/group_avatar_img')}")`,
            }}
          />
        ))}
        <img src={smallPicture('newhome_ban_random_img')} alt="" />
      </span>
    </HomeCardView>
  ),
  recommendedGroup: ({ group }) => (
    <HomeCardView
      colors={violet}
      tag="GROUP GAME"
      title={`Join ${isolateName(group.name)}`}
      pile="group"
      button="JOIN NOW"
      onTap={async () => {
        const { joinAndOpen } = await import('../../groups/membership/joinGroup');
        await joinAndOpen(group);
      }}
      isWide
    >
      <span className={styles.badge}>
        <GroupAvatar groupId={group.id} size={90} />
      </span>
    </HomeCardView>
  ),
  yourTurnGroup: ({ group }) => (
    <HomeCardView
      colors={violet}
      tag="GROUP GAME"
      title={`Your turn in\n${group.name}`}
      button="PLAY NOW"
      onTap={() => openGroupHomeScreen(group)}
      isWide
    >
      <span className={styles.badge}>
        <GroupAvatar groupId={group.id} size={90} />
      </span>
    </HomeCardView>
  ),
};

export function cardView(card: HomeCard) {
  const View = views[card.kind] as ComponentType<HomeCard>;
  return <View key={keyOf(card)} {...card} />;
}

function keyOf(card: HomeCard): string {
  if ('entry' in card) return card.entry.event.id;
  if ('game' in card) return `${card.kind} ${card.game.id}`;
  if ('player' in card) return card.player.user.id;
  return 'group' in card ? `${card.kind} ${card.group.id}` : card.kind;
}

/** A player's picture. A tap opens the player's Spotlight; without one it counts as a tap on the card. */
const Face = ({ showOnline, ...player }: PlayerAvatarProps) => (
  <PlayerAvatar {...player} spotlightRing={false} cardDisabled>
    <PlayerPhoto playerId={player.playerId} size={player.size} showOnline={showOnline} />
  </PlayerAvatar>
);

interface YourTurnCardProps {
  readonly game: GameModel;
  readonly colors: readonly [string, string, string];
  readonly title: string;
  readonly button: string;
  readonly image: 'newhome_ban_draw_img' | 'newhome_ban_guess_img';
}

function YourTurnCard({ game: model, image, ...texts }: YourTurnCardProps) {
  const { game } = useBloc(model);
  const { playerId } = service(OwnPlayer);
  return (
    <HomeCardView
      {...texts}
      above={
        <span className={styles.opponent}>
          <img src={picture('newhome_ban_player_img')} alt="" />
          <LongText>{model.opponentName}</LongText>
        </span>
      }
      onTap={() => openGame(model)}
      beside={
        <span className={styles.chip}>
          <img src={smallPicture('groups/streak_icn')} alt="Streak" />
          {game?.streak ?? 0}
        </span>
      }
    >
      <img className={styles.picture} src={picture(image)} alt="" />
      <span className={styles.own}>
        <Face playerId={playerId} size={75} />
      </span>
    </HomeCardView>
  );
}

function OpponentOnlineCard({ player }: HomeCardOf<'newOpponentOnline'>) {
  return (
    <HomeCardView
      colors={['#1F8A55', '#72C350', '#0C7E15']}
      tag="ONLINE NOW"
      title={`${isolateName(usePlayerName(player.user.id))}\nis Online`}
      button="PLAY"
      onTap={() => startGameWithPlayer(player, 'recommended')}
    >
      <span className={styles.single}>
        <Face playerId={player.user.id} size={90} showOnline source="recommended" />
      </span>
    </HomeCardView>
  );
}

const maxNameLength = 8;

function ChatCard({ game }: { game: GameModel }) {
  useBloc(game);
  const isOnline = useIsOnline(game.opponentId);
  const name = game.opponentName;
  const theirs = game.game?.canvasData[game.opponentId]?.state === 'draw' ? 'draw' : 'guess';
  return (
    <HomeCardView
      colors={['#00896D', '#02D5B1', '#08826B']}
      tag="THEIR TURN"
      title={
        isOnline
          ? `${isolateName(name)}\nis Online`
          : `${isolateName(ellipsize(name, maxNameLength))}'s turn\nto ${theirs}`
      }
      button="CHAT"
      onTap={() => openGame(game)}
    >
      <span className={`${styles.single} ${styles.chatting}`}>
        <Face playerId={game.opponentId} size={90} showOnline />
        <img src={picture('newhome_ban_chat_img')} alt="" />
      </span>
    </HomeCardView>
  );
}

function RandomMatchCard() {
  const { playerId } = service(OwnPlayer);
  return (
    <HomeCardView
      colors={['#F83FFF', '#EF2F98', '#B7136D']}
      tag="RANDOM MATCH"
      title={'Play with\nsomeone new'}
      pile="randomMatch"
      button="PLAY"
      onTap={() => {
        service(HomeCardsKey).use('randomMatch');
        startRandomMatch();
      }}
    >
      <span className={styles.pair}>
        <Face playerId={playerId} size={70} />
        <IconAvatar size={60} />
        <img src={smallPicture('newhome_ban_random_img')} alt="" />
      </span>
    </HomeCardView>
  );
}

function EventCard({ entry }: { entry: EventEntry }) {
  const { event, progress } = entry;
  const [colors, ground] = isRiddle(event) ? riddles : guessRush;
  return (
    <HomeCardView
      colors={colors}
      ground={ground}
      tag="WEEKLY EVENT"
      title={
        <>
          <EventTitle name={event.assets.titleImg} alt={event.title} className={styles.eventTitle} />
          <small>
            LEVEL{' '}
            <b>
              {progress.level}/{event.data.levelCount}
            </b>
          </small>
        </>
      }
      button="PLAY EVENT"
      onTap={() => openEvent(entry)}
    />
  );
}

function InviteCard() {
  useEffect(prepareSharing, []);
  return (
    <HomeCardView
      colors={['#FF48E7', '#8241BC', '#4E2A83']}
      title={'Invite Friends\nto Play'}
      pile="invite"
      button="INVITE NOW"
      onTap={inviteFriends}
    >
      <img className={styles.picture} src={picture('newhome_ban_invite_img')} alt="" />
    </HomeCardView>
  );
}
