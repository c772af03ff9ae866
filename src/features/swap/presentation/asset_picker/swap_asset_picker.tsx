/*
 * Shows a search field, a row of filter chips and the assets that match both. The text and the
 * chip are local state; a change in either makes `assets.find` run again. Its entries, titles as
 * strings and assets as objects, go to a lazy list that draws them through `build`, and when there
 * are none a message takes the list's place.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapPickerChips } from '#/core/swaps/swap_picker_chips';
import { SearchField } from '#/design_system/controls/search_field';
import { SearchOffIcon } from '#/design_system/icons/icons';
import { LazyList } from '#/design_system/layout/lazy_list';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_asset_picker.module.css';
import type { SwapPickerAssets, SwapPickerEntry } from './swap_picker_assets';

interface SwapAssetPickerProps {
  readonly assets: SwapPickerAssets;
  /** Has to stay the same function, or the rows are drawn anew at each letter. */
  readonly buildRow: (asset: SwapAsset) => ReactNode;
}

/** A search, a filter, and what they leave. */
export function SwapAssetPicker({ assets, buildRow }: SwapAssetPickerProps) {
  // Shared with `LazyList`, which is absent while nothing matches; hence the optional call before
  // scrolling.
  const scroller = useRef<HTMLDivElement>(null);
  const [query, setQuery] = useState('');
  // The chips are compared by identity below, so the choice has to be an element of
  // `swapPickerChips` itself.
  const [chip, setChip] = useState(swapPickerChips[0]);
  const entries = useMemo(() => (chip ? assets.find({ query, chip }) : []), [assets, query, chip]);
  // `useMemo` keeps the inner function until `buildRow` changes, so a typed letter renders the
  // picker again without handing the list a new `build`.
  const build = useMemo(
    () => (entry: SwapPickerEntry) =>
      typeof entry === 'string' ? <h3 className={styles.title}>{entry}</h3> : buildRow(entry),
    [buildRow],
  );
  return (
    <>
      <div className={styles.search}>
        <SearchField
          hint={SwapFormMessages.searchAssets}
          value={query}
          clearLabel={SwapFormMessages.clearSearch}
          viewKey="swap_asset_search"
          onChange={(text) => {
            // Another list begins at its top.
            scroller.current?.scrollTo({ top: 0 });
            setQuery(text);
          }}
        />
      </div>
      <div className={styles.chips}>
        {swapPickerChips.map((choice) => (
          <button
            key={choice.code}
            type="button"
            className={styles.chip}
            aria-pressed={choice === chip}
            data-key={`swap_chip_${choice.code}`}
            data-ripple
            onClick={() => setChip(choice)}
          >
            {choice.label}
          </button>
        ))}
      </div>
      {entries.length > 0 ? (
        <div className={styles.list}>
          <LazyList
            entries={entries}
            keyOf={keyOf}
            build={build}
            estimatedHeight={60}
            scroller={scroller}
            footer={<div className={styles.end} />}
          />
        </div>
      ) : (
        <div className={styles.empty}>
          <SearchOffIcon size={32} />
          <p dir="auto" role="status">
            {query === '' ? SwapFormMessages.noMatchingAssets : SwapFormMessages.xSwapNoAssetsFor(query)}
          </p>
        </div>
      )}
    </>
  );
}

/**
 * A title is its own key, so no two titles may be alike or equal an asset's key. At module level
 * the function stays the same between renders.
 */
function keyOf(entry: SwapPickerEntry): string {
  return typeof entry === 'string' ? entry : entry.key;
}
