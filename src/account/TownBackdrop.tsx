import type { CSSProperties, ReactNode } from 'react';
import { picture } from '../ui/pictures/picture';
import styles from './TownBackdrop.module.css';

const line =
  'M-900 180C-760 320-600 40-440 170S-40 230-14 148C12 66 94 60 94 112 94 148 46 150 46 117 46 84 112 98 150 158';

const grounds = {
  '--town': `url("${picture('landing_bg')}")`,
  '--wide-town': `url("${picture('landing_wide')}")`,
} as CSSProperties;

/** Background of loading and sign-in: Pencilo draws his way to the moon over Pencil Town. */
export function TownBackdrop({ children }: { children?: ReactNode }) {
  return (
    <div className={styles.screen} style={grounds}>
      <div className={styles.scene}>
        <svg className={styles.trail} viewBox="0 0 390 250" fill="none" strokeLinecap="round" aria-hidden>
          <g className={styles.moon}>
            <radialGradient id="moonlight">
              <stop offset=".45" stopColor="#B9A2FF" stopOpacity=".7" />
              <stop offset="1" stopColor="#B9A2FF" stopOpacity="0" />
            </radialGradient>
            <circle cx="195" cy="102" r="190" fill="url(#moonlight)" />
            <circle cx="195" cy="102" r="96" fill="#FFE9B0" />
            <circle cx="250" cy="142" r="17" fill="#F5C46A" opacity=".4" />
            <circle cx="236" cy="46" r="8" fill="#F5C46A" opacity=".4" />
          </g>
          <path stroke="#15123A" strokeOpacity=".38" strokeWidth="20" transform="translate(0 4)" d={line} />
          <path stroke="#fff" strokeWidth="20" d={line} />
          <path stroke="#34AAFF" strokeWidth="12" d={line} />
        </svg>
        <img className={styles.hero} src={picture('pencilo')} alt="" />
      </div>
      <h1>
        <img className={styles.logo} src={picture('scrawlix_logo_home')} alt="Scrawlix Me" />
      </h1>
      {children}
    </div>
  );
}
