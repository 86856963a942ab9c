import { foundingLevel, joiningLevel } from '../../data/groups/groupLimits';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { picture } from '../../ui/pictures/picture';
import styles from './showGroupLevelLock.module.css';

/**
 * Explains that groups open at a certain level. `waiting` is the id of the group to which the player is invited again
 * then.
 */
export function showGroupLevelLockPopup(way: 'join' | 'create', waiting?: string): void {
  const badge = (
    <span className={styles.badge}>
      <img src={picture(`groups/${way}_group_icn`)} alt="" />
      <img src={picture('quest/group_lock_icn_small')} alt="" />
    </span>
  );
  showPopup(
    <AppPopup
      topView={badge}
      title={way === 'join' ? 'JOIN GROUP' : 'CREATE GROUP'}
      message={
        <>
          Reach <b>LEVEL {way === 'join' ? joiningLevel : foundingLevel}</b> to {way} groups!
          {waiting && (
            <>
              {' '}
              We'll remind you of <b>{waiting}</b> then.
            </>
          )}
        </>
      }
      buttonLabel="OKAY"
      buttonWidth={260}
      height={240}
    />,
  );
}
