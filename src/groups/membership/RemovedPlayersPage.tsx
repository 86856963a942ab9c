import { useState } from 'react';
import type { PageProps } from '../../ui/navigation/Navigator';
import { GroupPage } from './GroupPage';
import { InviteRow } from './InviteRow';
import list from './list.module.css';
import { useGroup } from './useGroup';
import { useKickedPlayers } from './useKickedPlayers';

/** Lists removed players, who can be invited again. */
export default function RemovedPlayersPage({ args: [first] }: PageProps<'/removedPlayers'>) {
  const group = useGroup(first);
  const kicked = useKickedPlayers(group.id);
  // Keeps players in the list after they were invited again.
  const [shown, setShown] = useState(kicked);
  const fresh = kicked.filter((id) => !shown.includes(id));
  if (fresh.length > 0) setShown([...shown, ...fresh]);
  return (
    <GroupPage title="Removed Players" hasTown>
      <section className={list.list}>
        {shown.map((id) => (
          <InviteRow
            key={id}
            group={group}
            playerId={id}
            sign="sent"
            isInvited={group.invitedIds.includes(id)}
            isMember={group.memberIds.includes(id)}
          />
        ))}
      </section>
    </GroupPage>
  );
}
