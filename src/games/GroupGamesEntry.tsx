import { foundingLevel, joiningLevel } from '../data/groups/groupLimits';
import { useOwnPlayer } from '../profile/usePlayer';
import { drawingsMade } from '../records/PlayerRecord';
import { showGroupLevelLockPopup } from '../services/groups/showGroupLevelLock';
import { SoundButton } from '../ui/buttons/SoundButton';
import { Chevron } from '../ui/decorations/Chevron';
import { LongText } from '../ui/frame/LongText';
import { appNavigator } from '../ui/navigation/Navigator';
import { useClose } from '../ui/overlays/useClose';
import { picture } from '../ui/pictures/picture';
import styles from './GroupGamesEntry.module.css';

const ways = [
  {
    way: 'create',
    page: '/createGroup',
    title: 'CREATE A GROUP',
    text: 'Make & manage your own group',
    level: foundingLevel,
    lockedText: `Unlocks at Level ${foundingLevel}`,
  },
  {
    way: 'join',
    page: '/joinGroups',
    title: 'JOIN A GROUP',
    text: 'Play with other players in a group',
    level: joiningLevel,
    lockedText: `Unlocks at level ${joiningLevel}`,
  },
] as const;

/** Buttons to create or join a group. Shown after the player's first drawing. */
export function GroupGamesEntry() {
  const player = useOwnPlayer();
  const { level = 0 } = player.user;
  const close = useClose();
  if (level < joiningLevel && drawingsMade(player) === 0) return null;
  return (
    <section className={styles.entry}>
      <h2>
        GROUP GAMES <img src={picture('groups/new_lbl')} alt="New" />
      </h2>
      <div className={styles.card}>
        {ways.map(({ way, page, title, text, level: needed, lockedText }) => {
          const isOpen = level >= needed;
          const enter = () => {
            if (!isOpen) return showGroupLevelLockPopup(way);
            close();
            void appNavigator.push(page, []);
          };
          return (
            <SoundButton key={way} className={styles.row} onTap={enter}>
              <img className={styles.icon} src={picture(`groups/${way}_group_icn`)} alt="" />
              <span>
                <LongText>{title}</LongText>
                <small>{isOpen ? text : lockedText}</small>
              </span>
              {isOpen ? (
                <Chevron />
              ) : (
                <i style={{ maskImage: `url("${picture('groups/group_lock_icn')}")` }} />
              )}
            </SoundButton>
          );
        })}
      </div>
    </section>
  );
}
