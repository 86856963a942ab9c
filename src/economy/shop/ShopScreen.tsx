import { useEffect, useId, useRef, useState } from 'react';
import { useBloc } from '../../state/useBloc';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import type { ShopTab } from '../../ui/coins/openShop';
import { PageHeader } from '../../ui/frame/PageHeader';
import { type Tab, TabList, tabPanel } from '../../ui/frame/TabList';
import { useHolder } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import { CoinsAndBoostsPage } from './CoinsAndBoostsPage';
import { ColorsTabPage } from './ColorsTabPage';
import { ShopBloc } from './ShopBloc';
import styles from './ShopScreen.module.css';

const tabs = [
  { key: 'coinsAndBoosts', title: 'COINS & BOOSTS' },
  { key: 'colors', title: 'COLORS' },
] as const satisfies readonly Tab<ShopTab>[];

interface ShopScreenProps {
  readonly firstTab?: ShopTab;
  /** Undefined where the shop is not a page of its own. */
  readonly onBack?: () => void;
}

export function ShopScreen({ firstTab = 'coinsAndBoosts', onBack }: ShopScreenProps) {
  const bloc = useHolder(() => new ShopBloc());
  const state = useBloc(bloc);
  const [selected, setSelected] = useState<ShopTab>(firstTab);
  const tabsId = useId();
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
      <TabList id={tabsId} tabs={tabs} selected={selected} onSelect={setSelected} className={styles.tabs} />
      <div key={selected} className={styles.page} {...tabPanel(tabsId, selected)}>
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
