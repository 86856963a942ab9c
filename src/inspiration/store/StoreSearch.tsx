import { useState } from 'react';
import type { InspirationAsset } from '../../records/InspirationAsset';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { PageHeader } from '../../ui/frame/PageHeader';
import { isKey } from '../../ui/isKey';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { useCover } from '../../ui/overlays/useCover';
import { picture } from '../../ui/pictures/picture';
import { AssetGrid, NothingFound } from './AssetGrid';
import type { InspirationSearchState } from './InspirationStoreBloc';
import styles from './store.module.css';

interface StoreSearchProps {
  readonly search: InspirationSearchState | undefined;
  readonly onQuery: (query: string) => void;
  readonly onTap: (asset: InspirationAsset) => void;
  readonly onBack: () => void;
}

/** Finds pictures for any word that the player types. */
export function StoreSearch({ search, onQuery, onTap, onBack }: StoreSearchProps) {
  const [text, setText] = useState('');
  return (
    <div ref={useCover()} className={styles.search}>
      <PageHeader title="Search Inspiration" onBack={onBack} />
      <label className={styles.field}>
        <i style={{ maskImage: `url("${picture('icons/search')}")` }} />
        <input
          // biome-ignore lint/a11y/noAutofocus: it was opened to type
          autoFocus
          type="search"
          placeholder="Search"
          aria-label="Search"
          autoComplete="off"
          autoCapitalize="off"
          spellCheck={false}
          enterKeyHint="search"
          maxLength={40}
          value={text}
          onChange={(event) => {
            setText(event.target.value);
            onQuery(event.target.value);
          }}
          onKeyDown={(event) => isKey(event, 'Enter') && event.currentTarget.blur()}
        />
      </label>
      <div className={styles.results}>
        {text.trim() && search && <Results search={search} onTap={onTap} onQuery={onQuery} />}
      </div>
    </div>
  );
}

function Results({
  search: { query, status, found },
  onTap,
  onQuery,
}: Pick<StoreSearchProps, 'onTap' | 'onQuery'> & { readonly search: InspirationSearchState }) {
  if (status === 'searching') {
    return (
      <div className={styles.waiting}>
        <LoadingSpinner size={30} caption="Searching..." />
      </div>
    );
  }
  if (status === 'failed') {
    return (
      <NothingFound>
        The search did not work.
        <DepthButton label="Try Again" width={160} onTap={() => onQuery(query)} />
      </NothingFound>
    );
  }
  if (found.length === 0) return <NothingFound />;
  return (
    <>
      <h2 className={styles.title}>
        <span>
          Search Result for <b className={styles.query}>{query}</b>
        </span>
      </h2>
      <AssetGrid assets={found} onTap={onTap} />
    </>
  );
}
