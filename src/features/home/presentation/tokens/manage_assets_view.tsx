/*
 * Draws the search field and the list of assets from a state that the caller owns, and reports
 * typing and switching through callbacks. The list pairs each filtered asset with its switch
 * position, then hands the pairs to a lazy list that builds rows from them. Functions given to
 * that list keep their identity between renders, which is why onToggle has to be stable.
 */
import { useCallback, useMemo, useRef } from 'react';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { SearchField } from '#/design_system/controls/search_field';
import { AddIcon } from '#/design_system/icons/icons';
import { LazyList } from '#/design_system/layout/lazy_list';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { ManageAssetsMessages } from '#/l10n/manage_assets_messages';
import { ManageAssetRow } from './manage_asset_row';
import type { ManageAssetsState } from './manage_assets_state';
import styles from './manage_assets_view.module.css';

interface ManageAssetsViewProps {
  readonly state: ManageAssetsState;
  readonly onSearch: (query: string) => void;
  /** Has to be the same function as long as it does the same. */
  readonly onToggle: (assetId: string, isEnabled: boolean) => void;
  /** Left out: the chain has no tokens that users add. */
  readonly onAddToken?: () => void;
  readonly onBack: () => void;
}

/** All assets of a wallet, each with a switch that says whether the home shows it. */
export function ManageAssetsView({ state, onSearch, onToggle, onAddToken, onBack }: ManageAssetsViewProps) {
  return (
    <ZareriScaffold
      title={ManageAssetsMessages.title}
      onBack={onBack}
      action={
        onAddToken && (
          <HeaderCircleButton
            semanticLabel={ManageAssetsMessages.addToken}
            viewKey="manage_assets_add"
            onTap={onAddToken}
          >
            <AddIcon size={22} />
          </HeaderCircleButton>
        )
      }
    >
      <div className={styles.page}>
        <div className={styles.search}>
          <SearchField
            hint={ManageAssetsMessages.searchHint}
            value={state.query}
            onChange={onSearch}
            viewKey="manage_assets_search"
          />
        </div>
        <Assets state={state} onToggle={onToggle} />
      </div>
    </ZareriScaffold>
  );
}

interface Entry {
  readonly balance: AssetBalance;
  readonly isEnabled: boolean;
}

function Assets({ state, onToggle }: Pick<ManageAssetsViewProps, 'state' | 'onToggle'>) {
  const scroller = useRef<HTMLDivElement>(null);
  // The switch position is copied into the entry, so the row builder needn't read the state. A
  // flipped switch gives new entries and leaves the builder as it was.
  const entries = useMemo(
    () => state.filteredAssets.map((balance) => ({ balance, isEnabled: state.isEnabled(balance.asset.id) })),
    [state],
  );
  // Depends on onToggle alone. A caller that passes a new function at each render would make a new
  // builder each time.
  const build = useCallback(
    ({ balance, isEnabled }: Entry) => {
      const { id } = balance.asset;
      // The inner isEnabled is the position that the user asks for, the outer one is the position
      // shown now. An asset that is always on gets no handler at all.
      const toggle = (isEnabled: boolean) => onToggle(id, isEnabled);
      return (
        <ManageAssetRow
          balance={balance}
          isEnabled={isEnabled}
          onChanged={AssetVisibilityService.isAlwaysOn(id) ? undefined : toggle}
        />
      );
    },
    [onToggle],
  );
  // Comes after the hooks, because React needs them to run in the same order at each render,
  // whatever the status is.
  switch (state.status) {
    case 'initial':
    case 'loading':
      return (
        <div className={styles.message}>
          <ProgressCircle />
        </div>
      );
    case 'error':
      return <p className={styles.message}>{ManageAssetsMessages.notLoaded}</p>;
    case 'loaded':
      // A search without a match and a wallet without assets both end here, with the same message.
      return entries.length === 0 ? (
        <p className={styles.message} role="status">
          {ManageAssetsMessages.nothingFound}
        </p>
      ) : (
        <LazyList
          entries={entries}
          keyOf={keyOf}
          build={build}
          estimatedHeight={64}
          scroller={scroller}
          className={styles.list}
        />
      );
  }
}

/**
 * Stands outside the component, so it is the same function at each render. The asset's id has to
 * be unique in the list, since it is the key.
 */
function keyOf({ balance }: Entry): string {
  return balance.asset.id;
}
