import { useEffect, useRef } from 'react';
import { useNamesInText } from '../../../chat/useNames';
import { isGroupAdmin } from '../../../data/groups/membershipRules';
import { GroupAvatar } from '../../../profile/GroupAvatar';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import type { Group } from '../../../records/groups/Group';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { delayed } from '../../../state/waits';
import { LongText } from '../../../ui/frame/LongText';
import { Entrance } from '../../../ui/motion/Entrance';
import { motions } from '../../../ui/motion/motions';
import { play } from '../../../ui/motion/play';
import { useBackHandler } from '../../../ui/navigation/pageHooks';
import { useCover } from '../../../ui/overlays/useCover';
import { picture } from '../../../ui/pictures/picture';
import { playSound } from '../../../ui/playSound';
import { pluralize } from '../../../ui/text';
import styles from './LobbyIntro.module.css';

const maxFaces = 5;
const shortest = 1800;
const perFace = 250;

/** Returns position and rotation of a picture in the fan. */
const fan = (place: number, count: number) => {
  const from = place - (count - 1) / 2;
  return { x: from * 61, y: Math.abs(from) * Math.abs(from) * 6, turn: from * 10 };
};

/**
 * Introduces the group: its members appear one after the other, for admins also the invited players. A tap skips it.
 */
export function LobbyIntro({ group, onEnd }: { readonly group: Group; readonly onEnd: () => void }) {
  const invitedIds = isGroupAdmin(group, service(OwnPlayer).playerId) ? group.invitedIds : [];
  const faces = [...group.memberIds, ...invitedIds].slice(0, maxFaces);
  const intro = useCover<HTMLButtonElement>();
  const isLeaving = useRef(false);
  const leave = async () => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    await play(intro, motions.fadeOut);
    onEnd();
  };
  useBackHandler(() => true);
  useEffect(() => playSound('audio/battle_screen.mp3'), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the time runs once
  useEffect(() => delayed(shortest + perFace * faces.length, leave), []);
  return (
    <button
      ref={intro}
      type="button"
      className={styles.intro}
      style={{ backgroundImage: `url("${picture('background_flat')}")` }}
      onClick={leave}
    >
      <img className={styles.band} src={picture('battle_screen_bg')} alt="" />
      <Entrance motion={motions.fade} delay={100} duration={500} className={styles.call}>
        <img src={picture('battle_lets_scrawlix_title')} alt="" />
      </Entrance>
      <span className={styles.fan}>
        {faces.map((id, place) => {
          const { x, y, turn } = fan(place, faces.length);
          const spot = `translate(calc(${x} * var(--u)), calc(${y} * var(--u))) rotate(${turn}deg)`;
          return (
            <Entrance
              key={id}
              motion={motions.pop}
              delay={500 + place * perFace}
              className={styles.face}
              style={{ transform: spot }}
            >
              <PlayerPhoto playerId={id} size={62} />
            </Entrance>
          );
        })}
      </span>
      <span className={styles.caption}>
        <Company group={group} />
      </span>
      <span className={styles.group}>
        <GroupAvatar groupId={group.id} size={100} />
        <b>
          <LongText>{group.name}</LongText>
        </b>
      </span>
      <Entrance motion={motions.fade} delay={0} className={styles.ready}>
        Getting Ready
      </Entrance>
    </button>
  );
}

function Company({ group: { creator, memberIds, ownerIds } }: { readonly group: Group }) {
  const { playerId } = service(OwnPlayer);
  const others = memberIds.length - 1;
  // The founder may have left the group, or deleted the account.
  const leader = memberIds.includes(creator) ? creator : (ownerIds[0] ?? creator);
  const name = useNamesInText([leader])(leader);
  if (creator === playerId) {
    return others > 0
      ? `You created this group with ${others} other ${pluralize('friend', others)}!`
      : 'You created this group';
  }
  if (others > 0) return `${name} & ${others} are playing`;
  return leader === playerId ? 'You are playing' : `${name} is playing`;
}
