import type { ReactNode } from 'react';
import { membershipIn } from '../../data/groups/membershipRules';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import type { Group } from '../../records/groups/Group';
import { playerDisplayName } from '../../records/PlayerRecord';
import { GroupMembership } from '../../registry/contracts/GroupMembership';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { ask, type Question } from '../../ui/overlays/ask';
import { SettingsAction, SettingsSheet } from '../../ui/overlays/SettingsSheet';
import { showSheet } from '../../ui/overlays/showSheet';
import { showFailed } from '../../ui/overlays/toasts';
import type { PictureName } from '../../ui/pictures/picture';
import { isolateName } from '../../ui/text';
import { Marked } from './notices';

interface MemberAction {
  readonly label: string;
  readonly icon: PictureName;
  readonly question: Omit<Question, 'picture'>;
  readonly run: (membership: GroupMembership) => Promise<boolean>;
}

type ActionName = 'makeModerator' | 'demoteModerator' | 'makeOwner' | 'removePlayer' | 'withdrawInvite';

/** Returns what the player may do about another one, in the order of the sheet. */
export function memberActionsFor(group: Group, playerId: string, otherId: string): readonly ActionName[] {
  if (playerId === otherId) return [];
  const [own, other] = [membershipIn(group, playerId), membershipIn(group, otherId)];
  if (own !== 'owner' && own !== 'moderator') return [];
  if (other === 'invited') return ['withdrawInvite'];
  if (own === 'moderator') return other === 'member' ? ['removePlayer'] : [];
  if (other === 'member') return ['makeModerator', 'makeOwner', 'removePlayer'];
  return other === 'moderator' ? ['demoteModerator', 'makeOwner'] : [];
}

function actionsOn(group: Group, playerId: string, name: string): Readonly<Record<ActionName, MemberAction>> {
  return {
    makeModerator: {
      label: 'Make Moderator',
      icon: 'groups/group_moderator_icn',
      question: {
        title: 'Make Moderator',
        message: (
          <>
            Let <b>{name}</b> edit group info and remove members as Moderator
          </>
        ),
      },
      run: (membership) => membership.promoteToModerator(group.id, playerId),
    },
    demoteModerator: {
      label: 'Demote Moderator',
      icon: 'groups/group_moderator_icn',
      question: {
        title: 'Demote Moderator',
        message: (
          <>
            Revoke <b>{isolateName(name)}'s</b> ability to make changes in the group as Moderator
          </>
        ),
      },
      run: (membership) => membership.demoteModerator(group.id, playerId),
    },
    makeOwner: {
      label: 'Make Owner',
      icon: 'quest/top_contributor_icn',
      question: {
        title: 'Make Owner',
        message: (
          <>
            This action will transfer ownership of the group to <b>{name}</b>.
          </>
        ),
      },
      run: (membership) => membership.transferGroupOwnership(group.id, playerId),
    },
    removePlayer: {
      label: 'Remove from Group',
      icon: 'popup_remove_player',
      question: {
        title: 'Remove Player',
        message: (
          <>
            Kick {name} from '<b>{group.name}</b>'?
          </>
        ),
        no: 'Cancel',
        yes: 'Remove',
        isHarmful: true,
      },
      run: (membership) => membership.kickFromGroup(group.id, playerId),
    },
    withdrawInvite: {
      label: 'Withdraw Invite',
      icon: 'popup_remove_player',
      question: {
        title: 'Withdraw Invite?',
        message: (
          <>
            Withdraw invitation to <b>{name}</b>
          </>
        ),
        no: 'Cancel',
        yes: 'Yes',
      },
      run: async (membership) => (await membership.withdrawGroupInvite(group.id, playerId)) === 'done',
    },
  };
}

/** Opens a sheet with what the player may do about a member or an invited player. `facts` stand below the name. */
export function showMemberActions(group: Group, playerId: string, facts: ReactNode): void {
  const name = playerDisplayName(service(Players).cachedPlayer(playerId));
  const actions = actionsOn(group, playerId, name);
  const offered = memberActionsFor(group, service(OwnPlayer).playerId, playerId);
  const sheet = showSheet(
    <SettingsSheet face={<PlayerPhoto playerId={playerId} size={76} />} title={name} subtitle={facts}>
      {offered.map((action) => {
        const { label, icon, question } = actions[action];
        const run = () => {
          sheet.close();
          return askAndRun(actions[action], group, playerId);
        };
        return (
          <SettingsAction key={action} icon={icon} title={label} isFinal={question.isHarmful} onTap={run} />
        );
      })}
    </SettingsSheet>,
  );
}

export const askToWithdrawInvite = (group: Group, playerId: string): Promise<void> => {
  const name = playerDisplayName(service(Players).cachedPlayer(playerId));
  return askAndRun(actionsOn(group, playerId, name).withdrawInvite, group, playerId);
};

async function askAndRun(
  { label, question, run }: MemberAction,
  { id }: Group,
  playerId: string,
): Promise<void> {
  const photo = <PlayerPhoto playerId={playerId} size={84} />;
  const picture = question.isHarmful ? <Marked by="popup_remove_player">{photo}</Marked> : photo;
  if (!(await ask({ ...question, picture }))) return;
  await requestWithSpinner({
    name: `${label} ${id} ${playerId}`,
    message: 'Please wait...',
    send: () => run(service(GroupMembership)),
    onResult: (isDone) => isDone || showFailed(),
  });
}
