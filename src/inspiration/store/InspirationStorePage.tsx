import type { InspirationAsset } from '../../records/InspirationAsset';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { HeaderIcon } from '../../ui/frame/HeaderIcon';
import { PageHeader } from '../../ui/frame/PageHeader';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { NoticePopup } from '../../ui/overlays/NoticePopup';
import { useClose } from '../../ui/overlays/useClose';
import { useCover } from '../../ui/overlays/useCover';
import { picture } from '../../ui/pictures/picture';
import { AssetGrid, NothingFound } from './AssetGrid';
import { AssetSheet } from './AssetSheet';
import { AssetTile } from './AssetTile';
import { InspirationStoreBloc, type InspirationStoreState } from './InspirationStoreBloc';
import { StoreSearch } from './StoreSearch';
import styles from './store.module.css';

const inRow = 10;

/** Shows pictures to trace for the word being drawn. */
export default function InspirationStorePage({ args: [loader, onPicked] }: PageProps<'/inspirationStore'>) {
  const leave = useClose();
  const store = useHolder(() => new InspirationStoreBloc({ loader, onPicked, leave }));
  const state = useBloc(store);
  const tap = (asset: InspirationAsset) => store.add({ type: 'InspirationAssetTapped', asset });
  const back = () => store.add({ type: 'CloseInspirationPage' });
  const { chosen } = state;
  useBackHandler(() => {
    const isDeeper = state.page !== undefined || chosen !== undefined || state.isAdMissing === true;
    if (isDeeper) back();
    return isDeeper;
  });
  const allAssets = useCover<HTMLDivElement>(state.page === 'allAssets');
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${picture('background_flat')}")` }}>
      <div className={styles.store}>
        <PageHeader title="Inspiration Store" subtitle="Helps you draw better">
          <HeaderIcon
            label="Search"
            icon="icons/search"
            onTap={() => store.add({ type: 'OpenInspirationSearch' })}
          />
        </PageHeader>
        <Shelves
          state={state}
          word={loader.word.word}
          onTap={tap}
          onViewAll={() => store.add({ type: 'OpenAllAssets' })}
        />
      </div>
      {state.page === 'allAssets' && (
        <div ref={allAssets} className={styles.all}>
          <PageHeader title="More Inspiration Assets" onBack={back} />
          <div className={styles.results}>
            <AssetGrid assets={state.recommended} onTap={tap} />
          </div>
        </div>
      )}
      {state.page === 'search' && (
        <StoreSearch
          search={state.search}
          onQuery={(query) => store.add({ type: 'InspirationQueryChanged', query })}
          onTap={tap}
          onBack={back}
        />
      )}
      {chosen && (
        <AssetSheet
          asset={chosen}
          onAdd={() => store.add({ type: 'AddInspirationAsset', asset: chosen })}
          onCancel={back}
        />
      )}
      {state.isAdMissing && (
        <div className={styles.notice}>
          <NoticePopup
            topView={<img src={picture('popup_error')} alt="" className={styles.noticePicture} />}
            text="Ad is not available now, please try again later."
            buttonLabel="OKAY"
            closeOnButton={false}
            onButton={back}
          />
        </div>
      )}
    </div>
  );
}

interface ShelvesProps {
  readonly state: InspirationStoreState;
  readonly word: string;
  readonly onTap: (asset: InspirationAsset) => void;
  readonly onViewAll: () => void;
}

function Shelves({ state, word, onTap, onViewAll }: ShelvesProps) {
  const { saved, assets, recommended, isLoading } = state;
  return (
    <div className={styles.shelves}>
      <p className={styles.heading}>
        Inspiration for <b>{word.toUpperCase()}</b>
      </p>
      {saved.length > 0 && (
        <>
          <h2 className={styles.title}>Saved Assets</h2>
          <AssetGrid assets={saved} onTap={onTap} showsPrices={false} />
        </>
      )}
      <h2 className={styles.title}>Recommended</h2>
      {assets.length > 0 ? (
        <AssetGrid assets={assets} onTap={onTap} />
      ) : isLoading ? (
        <LoadingSpinner size={30} caption="Loading assets.." />
      ) : (
        <NothingFound />
      )}
      {recommended.length > 0 && (
        <>
          <h2 className={styles.title}>
            More Inspiration Assets
            {recommended.length > inRow && (
              <SoundButton className={styles.viewAll} onTap={onViewAll}>
                View All
              </SoundButton>
            )}
          </h2>
          <div className={styles.row}>
            {recommended.slice(0, inRow).map((asset) => (
              <AssetTile key={asset.id} asset={asset} onTap={onTap} showsDifficulty={false} />
            ))}
          </div>
        </>
      )}
    </div>
  );
}
