import { isValidElement, type ReactNode, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { prepareSharing } from '../device/shareText';
import { startRandomMatch } from '../games/startRandomMatch';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { IconAvatar } from '../profile/SpecialAvatars';
import { isPlayerOnline, type PlayerRecord, playerDisplayName } from '../records/PlayerRecord';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openGame, startGameWithPlayer } from '../services/games/gameNavigation';
import { inviteFriends } from '../services/links/invitations';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { prefersCalm } from '../ui/motion/calm';
import { useOnTop } from '../ui/navigation/pageHooks';
import { picture } from '../ui/pictures/picture';
import type { HomeData } from './HomeBloc';
import styles from './SuggestionDeck.module.css';

interface SuggestionDeckProps {
  readonly data: HomeData | undefined;
  /** Players to start a game with. */
  readonly players: readonly PlayerRecord[];
}

const turnTime = 10_000;
const mostTurns = 3;
const mostRounds = 2;

/** Large cards with what to do next: answer a turn, play somebody new, bring a friend. */
export function SuggestionDeck({ data, players }: SuggestionDeckProps) {
  const deck = useRef<HTMLDivElement>(null);
  const cards = useMemo(() => suggest(data, players), [data, players]);
  const first = cards.find(Boolean);
  const firstKey = isValidElement(first) ? first.key : null;
  useTurning(deck, firstKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: news come first, and the player sees them
  useLayoutEffect(() => void deck.current?.scrollTo({ left: 0 }), [firstKey]);
  return (
    <div ref={deck} className={styles.deck}>
      {cards}
    </div>
  );
}

function suggest(data: HomeData | undefined, players: readonly PlayerRecord[]): ReactNode[] {
  const turns = (data?.activeGames ?? [])
    .filter((game) => game.isMyTurn && game.myCanvasState !== 'wait')
    .slice(0, mostTurns)
    .map((game) => <YourTurnCard key={game.id} game={game} />);
  const online = players.find((player) => isPlayerOnline(player));
  return [
    ...turns,
    data?.matches.length ? null : <RandomMatchCard key="random" />,
    online && <OnlinePlayerCard key="online" player={online} />,
    <InviteCard key="invite" />,
  ];
}

/** Turns to the next card from time to time, twice around, while nobody touches the deck and no news comes first. */
function useTurning(deck: React.RefObject<HTMLDivElement | null>, news: unknown): void {
  const onTop = useOnTop();
  // biome-ignore lint/correctness/useExhaustiveDependencies: news are to be read, too
  useEffect(() => {
    const frame = deck.current;
    if (!frame || !onTop || prefersCalm()) return;
    let touched = 0;
    let rounds = 0;
    const touch = () => {
      touched = Date.now();
      rounds = 0;
    };
    frame.addEventListener('pointerdown', touch);
    frame.addEventListener('touchmove', touch, { passive: true });
    const timer = setInterval(() => {
      const card = frame.firstElementChild;
      if (!card || Date.now() - touched < turnTime || document.hidden) return;
      const atEnd = frame.scrollLeft + frame.clientWidth >= frame.scrollWidth - 2;
      if (atEnd) rounds += 1;
      // The last round ends at the first card.
      if (rounds === mostRounds) clearInterval(timer);
      frame.scrollTo({ left: atEnd ? 0 : frame.scrollLeft + card.clientWidth, behavior: 'smooth' });
    }, turnTime);
    return () => {
      clearInterval(timer);
      frame.removeEventListener('pointerdown', touch);
      frame.removeEventListener('touchmove', touch);
    };
  }, [deck, onTop, news]);
}

interface HomeCardViewProps {
  readonly colors: readonly [from: string, to: string, edge: string];
  readonly tag?: string;
  /** A line of its own above the title. */
  readonly above?: ReactNode;
  readonly title: string;
  readonly button: string;
  readonly onTap: () => unknown;
  readonly beside?: ReactNode;
  readonly children: ReactNode;
}

function HomeCardView({ colors, tag, above, title, button, onTap, beside, children }: HomeCardViewProps) {
  const [from, to, edge] = colors;
  const style = { '--from': from, '--to': to, '--edge-color': edge } as React.CSSProperties;
  return (
    <article className={styles.slot}>
      <div className={styles.card} style={style}>
        <div className={styles.art}>{children}</div>
        <div className={styles.text}>
          {tag && <span className={styles.tag}>{tag}</span>}
          {above}
          <h2>{title}</h2>
          <div className={styles.action}>
            <DepthButton label={button} onTap={onTap} height={34} fontSize={17} className={styles.button} />
            {beside}
          </div>
        </div>
      </div>
    </article>
  );
}

function YourTurnCard({ game: model }: { game: GameModel }) {
  const { game } = useBloc(model);
  const { playerId } = service(OwnPlayer);
  const draws = model.myCanvasState === 'draw';
  return (
    <HomeCardView
      colors={draws ? ['#6731ED', '#27E5FF', '#4614C0'] : ['#F75F93', '#EDB431', '#D0840A']}
      above={
        <span className={styles.opponent}>
          <img src={picture('newhome_ban_player_img')} alt="" />
          <span>{model.opponentName}</span>
        </span>
      }
      title={draws ? 'Your turn to\nDraw' : 'Your turn to\nGuess'}
      button={draws ? 'DRAW' : 'GUESS'}
      onTap={() => openGame(model)}
      beside={
        <span className={styles.chip}>
          <img src={picture('groups/streak_icn')} alt="Streak" />
          {game?.streak ?? 0}
        </span>
      }
    >
      <img
        className={styles.picture}
        src={picture(draws ? 'newhome_ban_draw_img' : 'newhome_ban_guess_img')}
        alt=""
      />
      <span className={styles.own}>
        <PlayerPhoto playerId={playerId} size={75} />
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
      button="PLAY"
      onTap={startRandomMatch}
    >
      <span className={styles.pair}>
        <PlayerPhoto playerId={playerId} size={70} />
        <IconAvatar size={60} />
        <img src={picture('newhome_ban_random_img')} alt="" />
      </span>
    </HomeCardView>
  );
}

function OnlinePlayerCard({ player }: { player: PlayerRecord }) {
  return (
    <HomeCardView
      colors={['#1F8A55', '#72C350', '#0C7E15']}
      tag="ONLINE NOW"
      title={`${playerDisplayName(player)}\nis Online`}
      button="PLAY"
      onTap={() => startGameWithPlayer(player, 'recommended')}
    >
      <span className={styles.single}>
        <PlayerPhoto playerId={player.user.id} size={90} showOnline />
      </span>
    </HomeCardView>
  );
}

function InviteCard() {
  useEffect(prepareSharing, []);
  return (
    <HomeCardView
      colors={['#FF48E7', '#8241BC', '#4E2A83']}
      title={'Invite Friends\nto Play'}
      button="INVITE NOW"
      onTap={inviteFriends}
    >
      <img className={styles.picture} src={picture('newhome_ban_invite_img')} alt="" />
    </HomeCardView>
  );
}
