import { SoundButton } from '../ui/buttons/SoundButton';
import { HeaderCoinBalance } from '../ui/coins/HeaderCoinBalance';
import { HomeLevelBadge } from '../ui/levels/HomeLevelBadge';
import { appNavigator } from '../ui/navigation/Navigator';
import { picture } from '../ui/pictures/picture';
import styles from './HomeTopBar.module.css';

/** Level, logo and coins above the games. */
export function HomeTopBar() {
  return (
    <header className={styles.bar}>
      <SoundButton className={styles.level} onTap={() => void appNavigator.push('/levelProgress', [])}>
        <HomeLevelBadge size={36} />
      </SoundButton>
      <h1>
        <img className={styles.logo} src={picture('scrawlix_logo_home')} alt="Scrawlix Me" />
      </h1>
      <div className={styles.coins}>
        <HeaderCoinBalance />
      </div>
    </header>
  );
}
