import type { GroupType } from '../../records/enumerations';
import { picture } from '../../ui/pictures/picture';
import styles from './GroupTypePill.module.css';
import { groupTypeStyle } from './groupTypeStyle';

export function GroupTypePill({ type }: { type: GroupType }) {
  const kind = type === 'public' ? 'public' : 'private';
  return (
    <span className={styles.pill} style={groupTypeStyle(type)}>
      <img src={picture(`groups/group_${kind}_icn`)} alt="" />
      {kind === 'public' ? 'Public' : 'Private'}
    </span>
  );
}
