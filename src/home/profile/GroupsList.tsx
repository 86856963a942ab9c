import { useMemo } from 'react';
import type { ProfileBloc } from '../../profile/ProfileBloc';
import { groupTurns } from '../../services/groups/groupTurns';
import { useBloc, useStream } from '../../state/useBloc';
import { GroupListRow } from '../GroupListRow';

/** The player's groups, those first that are the player's own. */
export function GroupsList({ bloc }: { readonly bloc: ProfileBloc }) {
  const groups = useBloc(bloc, (state) => state.groups);
  const turns = useStream(useMemo(groupTurns, []), []);
  return groups.map((group) => (
    <GroupListRow
      key={group.id}
      group={group}
      turn={turns.find((turn) => turn.group.id === group.id)?.turn}
    />
  ));
}
