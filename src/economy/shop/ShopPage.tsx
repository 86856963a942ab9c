import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler } from '../../ui/navigation/pageHooks';
import { offerFreeCoins } from './freeCoins';
import { ShopScreen } from './ShopScreen';

/** The shop as a page of its own, opened where the player lacks coins and closed to return there. */
export default function ShopPage({ args: [tab] }: PageProps<'/shop'>) {
  const leave = () => {
    if (appNavigator.stack.value.length < 2) return;
    appNavigator.pop();
    offerFreeCoins();
  };
  useBackHandler(() => {
    leave();
    return true;
  });
  return <ShopScreen firstTab={tab} onBack={leave} />;
}
