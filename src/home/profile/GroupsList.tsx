import { groupTurnStatus } from '../../data/groups/groupTurnStatus';
import type { ProfileBloc } from '../../profile/ProfileBloc';
import { GroupTurns } from '../../registry/contracts/GroupTurns';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useBloc, useStream } from '../../state/useBloc';
import { GroupListRow } from '../rows/GroupListRow';
import styles from './lists.module.css';

/** The player's groups, with those that the player owns first. */
export function GroupsList({ bloc }: { readonly bloc: ProfileBloc }) {
  const { playerId } = service(OwnPlayer);
  const groups = useBloc(bloc, (state) => state.groups);
  const turns = useStream(service(GroupTurns).all, []);
  return groups.map((group) => {
    const known = turns.find((turn) => turn.group.id === group.id);
    return (
      <div key={group.id} className={styles.group}>
        <GroupListRow group={group} {...(known ?? groupTurnStatus(group, [], playerId))} />
      </div>
    );
  });
}
