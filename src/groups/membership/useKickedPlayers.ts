import { useMemo } from 'react';
import { map } from 'rxjs';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** Returns the players who were removed from the group and may be invited again. */
export function useKickedPlayers(groupId: string): readonly string[] {
  const groups = service(GroupsService);
  const kicked = useMemo(
    () =>
      groups
        .groupBlocklistStream(groupId)
        .pipe(
          map((entries) => entries.filter(({ type }) => type === 'kicked').map(({ playerId }) => playerId)),
        ),
    [groups, groupId],
  );
  return useStream(kicked, []);
}
