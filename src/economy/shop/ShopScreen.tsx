import { useEffect, useRef, useState } from 'react';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import type { ShopTab } from '../../ui/coins/openShop';
import { FitText } from '../../ui/frame/FitText';
import { PageHeader } from '../../ui/frame/PageHeader';
import { useHolder } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import { CoinsAndBoostsPage } from './CoinsAndBoostsPage';
import { ColorsTabPage } from './ColorsTabPage';
import { ShopBloc } from './ShopBloc';
import styles from './ShopScreen.module.css';

const tabs: readonly { readonly tab: ShopTab; readonly label: string }[] = [
  { tab: 'coinsAndBoosts', label: 'COINS & BOOSTS' },
  { tab: 'colors', label: 'COLORS' },
];

interface ShopScreenProps {
  readonly firstTab?: ShopTab;
  /** Undefined where the shop is not a page of its own. */
  readonly onBack?: () => void;
}

export function ShopScreen({ firstTab = 'coinsAndBoosts', onBack }: ShopScreenProps) {
  const bloc = useHolder(() => new ShopBloc());
  const state = useBloc(bloc);
  const [selected, setSelected] = useState<ShopTab>(firstTab);
  /** The + beside the coins leads to the part of this page that offers them. */
  const [nudges, setNudges] = useState(0);
  const askForCoins = () => {
    setSelected('coinsAndBoosts');
    setNudges(nudges + 1);
  };
  // Home keeps its shop mounted beside the other tabs, so a visit ends when the shop is out of sight.
  const screen = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const watcher = new IntersectionObserver((entries) => {
      if (!entries.at(-1)?.isIntersecting) bloc.add({ type: 'ForgetPurchasesEvent' });
    });
    watcher.observe(screen.current!);
    return () => watcher.disconnect();
  }, [bloc]);
  return (
    <div ref={screen} className={styles.shop}>
      <div className={styles.doodles} style={{ backgroundImage: `url("${picture('background')}")` }} />
      <PageHeader title="SHOP" hasBack={onBack !== undefined} onBack={onBack}>
        <HeaderCoinBalance onTap={askForCoins} />
      </PageHeader>
      <nav className={styles.tabs} aria-label="Shop">
        {tabs.map(({ tab, label }) => (
          <SoundButton
            key={tab}
            className={styles.tab}
            pressed={tab === selected}
            onTap={() => setSelected(tab)}
          >
            <FitText>{label}</FitText>
          </SoundButton>
        ))}
      </nav>
      <div key={selected} className={styles.page}>
        {selected === 'colors' ? (
          <ColorsTabPage
            state={state}
            onBuy={(pack) => bloc.add({ type: 'BuyShopPackEvent', pack })}
            onRetry={() => bloc.add({ type: 'OpenShopEvent' })}
          />
        ) : (
          <CoinsAndBoostsPage nudges={nudges} />
        )}
      </div>
    </div>
  );
}
