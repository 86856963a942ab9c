import type { ReactNode } from 'react';
import { picture } from '../ui/pictures/picture';
import styles from './TownBackdrop.module.css';

const line = 'M-14 148C12 66 94 60 94 112 94 148 46 150 46 117 46 84 112 98 150 158';

/** Pencilo draws his way to the moon over Pencil Town: the ground of loading and sign-in. */
export function TownBackdrop({ children }: { children?: ReactNode }) {
  return (
    <main className={styles.screen} style={{ backgroundImage: `url("${picture('landing_bg')}")` }}>
      <div className={styles.scene}>
        <svg className={styles.trail} viewBox="0 0 390 250" fill="none" strokeLinecap="round" aria-hidden>
          <path stroke="#15123A" strokeOpacity=".38" strokeWidth="20" transform="translate(0 4)" d={line} />
          <path stroke="#fff" strokeWidth="20" d={line} />
          <path stroke="#34AAFF" strokeWidth="12" d={line} />
        </svg>
        <img className={styles.hero} src={picture('pencilo')} alt="" />
      </div>
      <img className={styles.logo} src={picture('scrawlix_logo_home')} alt="Scrawlix Me" />
      {children}
    </main>
  );
}
