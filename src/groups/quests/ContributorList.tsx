import type { ReactNode } from 'react';
import { useNames } from '../../chat/useNames';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { LongText } from '../../ui/frame/LongText';
import { Entrance } from '../../ui/motion/Entrance';
import { motions } from '../../ui/motion/motions';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { compactNumber } from '../../ui/text';
import styles from './ContributorList.module.css';
import type { Contributor } from './contributors';

interface ContributorListProps {
  readonly rows: readonly Contributor[];
  /** The points needed for a reward. Set if the player has fewer; shown above the first row that falls short. */
  readonly minimum?: number | undefined;
  /** Highlights the player's own row and keeps it visible. */
  readonly isRanking?: boolean;
  readonly footer?: ReactNode;
}

const firstRow = 200;
const perRow = 100;
const maxSeen = 8;

/** The group's players with their points. The rows appear one after the other. */
export function ContributorList({ rows, minimum, isRanking = true, footer }: ContributorListProps) {
  const { playerId } = service(OwnPlayer);
  const nameOf = useNames(rows.map((row) => row.playerId));
  const firstShort = minimum === undefined ? -1 : rows.findIndex(({ rank }) => rank === undefined);
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: Safari's keys scroll only what can be focused
    <ol className={styles.list} tabIndex={0}>
      {rows.map((row, place) => {
        const isOwn = row.playerId === playerId && isRanking;
        return (
          <li key={row.playerId} className={isOwn ? styles.own : undefined}>
            {place === firstShort && minimum !== undefined && <Minimum points={minimum} />}
            <Entrance
              motion={motions.pop}
              delay={firstRow + perRow * Math.min(place, maxSeen)}
              duration={200}
            >
              <Row row={row} name={nameOf(row.playerId)} isOwn={isOwn} />
            </Entrance>
          </li>
        );
      })}
      {footer && <li className={styles.footer}>{footer}</li>}
    </ol>
  );
}

const Minimum = ({ points }: { readonly points: number }) => (
  <p className={styles.minimum}>
    Contribute at least {points} <img src={picture('groups/group_points_icn')} alt="points" /> to earn reward
  </p>
);

interface RowProps {
  readonly row: Contributor;
  readonly name: string;
  readonly isOwn: boolean;
}

const Row = ({ row, name, isOwn }: RowProps) => (
  <div className={styles.row} data-own={isOwn || undefined} data-away={!row.isMember || undefined}>
    <Place rank={row.rank} />
    <PlayerPhoto playerId={row.playerId} size={38} />
    <span className={styles.name}>
      <b>
        <LongText>{name}</LongText>
      </b>
      {!row.isMember && <small>Not in Group</small>}
    </span>
    {row.isTop && (
      <span className={styles.top}>
        <img src={picture('quest/top_contributor_icn')} alt="" />
        Top
        <br />
        Contributor
      </span>
    )}
    {row.box && <img className={styles.box} src={picture(boxOf(row.box))} alt="Earns a box" />}
    <span className={styles.points}>
      <img src={picture('groups/group_points_icn')} alt="Points" />
      {compactNumber(row.points)}
    </span>
  </div>
);

const shields: readonly PictureName[] = [
  'quest/card_stand_1st',
  'quest/card_stand_2nd',
  'quest/card_stand_3rd',
];

function Place({ rank }: { readonly rank: number | undefined }) {
  const shield = rank === undefined ? undefined : shields[rank - 1];
  return (
    <span
      className={styles.place}
      data-shield={shield && rank}
      style={shield && { backgroundImage: `url("${picture(shield)}")` }}
    >
      {rank ?? '-'}
    </span>
  );
}
