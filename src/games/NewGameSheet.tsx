import { type ReactNode, useEffect, useRef, useState } from 'react';
import { maxNameLength } from '../data/players/userNames';
import { prepareSharing } from '../device/shareText';
import { lastOnlineText } from '../profile/lastOnlineText';
import { PlayerAvatar } from '../profile/PlayerAvatar';
import { usePlayerName } from '../profile/PlayerName';
import { useIsOnline } from '../profile/PlayerPhoto';
import type { GameType } from '../records/GameData';
import { type PlayerRecord, playerDisplayName, shownBadge, shownTitle } from '../records/PlayerRecord';
import { OpponentListService } from '../registry/contracts/OpponentListService';
import { PlayerRestriction } from '../registry/contracts/PlayerRestriction';
import { PlayerSearch } from '../registry/contracts/PlayerSearch';
import { service } from '../registry/services';
import { startGameWithPlayer } from '../services/games/gameNavigation';
import { inviteFriends } from '../services/links/invitations';
import { useStream } from '../state/useBloc';
import { ClearButton } from '../ui/buttons/ClearButton';
import { IconLabelButton } from '../ui/buttons/IconLabelButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { isKey } from '../ui/isKey';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { TallSheet } from '../ui/overlays/TallSheet';
import { useClose } from '../ui/overlays/useClose';
import { badgeName, picture, smallPicture } from '../ui/pictures/picture';
import { GroupGamesEntry } from './GroupGamesEntry';
import { markTerm } from './markTerm';
import styles from './NewGameSheet.module.css';
import { startRandomMatch } from './startRandomMatch';

/** All ways to find an opponent: search, invitation, random match and recommended players. */
export function NewGameSheet() {
  const finder = service(PlayerSearch);
  const restriction = service(PlayerRestriction);
  const opponents = service(OpponentListService);
  const close = useClose();
  const [text, setText] = useState('');
  const field = useRef<HTMLInputElement>(null);
  const result = useStream(finder.playerSearchResults, undefined);
  const restricted = useStream(restriction.restrictions, restriction.isRestricted);
  const recommended = useStream(opponents.recommendedPlayerList, opponents.recommendedPlayers) ?? [];
  useEffect(prepareSharing, []);
  useEffect(() => finder.clearPlayerSearchQuery(), [finder]);

  const search = (next: string) => {
    setText(next);
    if (restricted || next === text) return;
    if (next) finder.setPlayerSearchQuery(next);
    else finder.clearPlayerSearchQuery();
  };
  const isSearching = text !== '' && !restricted && (result?.query !== text || result.status === 'searching');
  const answer = text && !restricted && !isSearching ? result : undefined;
  const status = answer?.status;
  const found = status === 'playerExists' ? answer : undefined;
  const start = (player: PlayerRecord, stranger: GameType) => {
    close();
    return startGameWithPlayer(player, stranger);
  };

  return (
    <TallSheet title="NEW GAME">
      <div className={`${styles.card} ${styles.find}`}>
        <label className={styles.field} data-status={status} data-full={text !== '' || undefined}>
          <input
            ref={field}
            type="search"
            placeholder="Search Friends"
            aria-label="Search Friends"
            autoComplete="off"
            autoCorrect="off"
            autoCapitalize="off"
            spellCheck={false}
            enterKeyHint="search"
            maxLength={maxNameLength}
            value={text}
            onChange={(event) => search(event.target.value)}
            onKeyDown={(event) => isKey(event, 'Enter') && event.currentTarget.blur()}
          />
          {isSearching && <LoadingSpinner size={26} />}
          {!isSearching && text && <ClearButton field={field} onClear={() => search('')} />}
          {!text && <img src={picture('edit_icn')} alt="" />}
        </label>
        {!found && (
          <div className={styles.ways}>
            <IconLabelButton label="INVITE" icon="invite_icn" color="invite" onTap={inviteFriends} />
            {!restricted && (
              <IconLabelButton
                label="RANDOM"
                icon="random_icn"
                color="primary"
                onTap={() => {
                  if (startRandomMatch()) close();
                }}
              />
            )}
          </div>
        )}
      </div>
      {found && (
        <PlayerList title="SEARCH RESULT">
          {found.players.map((player) => (
            <PlayerRow
              key={player.user.id}
              player={player}
              term={found.query}
              source="manual"
              onStart={start}
            />
          ))}
        </PlayerList>
      )}
      {status === 'playerDoesNotExists' && (
        <p className={styles.nobody}>
          <img src={picture('pencilo_seeks')} alt="" />
          <b>No player by that name.</b>
          Check the spelling, or invite your friend.
        </p>
      )}
      {!text && !restricted && <GroupGamesEntry />}
      {(!text || restricted) && recommended.length > 0 && (
        <PlayerList title="RECOMMENDED">
          {recommended.map((player) => (
            <PlayerRow key={player.user.id} player={player} source="recommended" onStart={start} />
          ))}
        </PlayerList>
      )}
    </TallSheet>
  );
}

function PlayerList({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.list}>
      <h2>{title}</h2>
      <div className={styles.card}>{children}</div>
    </section>
  );
}

interface PlayerRowProps {
  readonly player: PlayerRecord;
  /** What was searched for, marked in the name. */
  readonly term?: string;
  /** Recorded as the type of a game that is started from here. */
  readonly source: GameType;
  readonly onStart: (player: PlayerRecord, source: GameType) => unknown;
}

function PlayerRow({ player, term, source, onStart }: PlayerRowProps) {
  const onTap = () => onStart(player, source);
  const name = usePlayerName(player.user.id) || playerDisplayName(player);
  const isOnline = useIsOnline(player.user.id);
  return (
    <div className={styles.player}>
      <PlayerAvatar playerId={player.user.id} size={55} showOnline source={source} onTap={onTap} />
      <SoundButton className={styles.open} onTap={onTap}>
        <span className={styles.about}>
          <span className={styles.name}>
            <LongText>{term ? markTerm(name, term) : name}</LongText>
          </span>
          <span className={styles.seen}>
            <LongText>{isOnline ? 'Online' : `Last online ${lastOnlineText(player.presence)}`}</LongText>
          </span>
        </span>
        <span className={styles.badge}>
          <img src={smallPicture(badgeName(shownBadge(player)))} alt="" />
          <span data-one-line>{shownTitle(player).toUpperCase()}</span>
        </span>
      </SoundButton>
    </div>
  );
}
