/*
 * Draws one button for each label and keeps no choice of its own: the parent holds the index and
 * passes it back in.
 */
import { AssetDetailMessages } from '#/l10n/asset_detail_messages';
import styles from './price_range_tabs.module.css';

interface PriceRangeTabsProps {
  /**
   * Counted from 0; an index beyond the labels leaves all tabs unpressed.
   */
  readonly selected: number;
  readonly onSelected: (index: number) => void;
}

/** Over which time a chart reaches. */
export function PriceRangeTabs({ selected, onSelected }: PriceRangeTabsProps) {
  return (
    <div className={styles.tabs}>
      {AssetDetailMessages.priceRanges.map((range, index) => (
        <button
          key={range}
          type="button"
          className={styles.tab}
          aria-pressed={index === selected}
          onClick={() => onSelected(index)}
        >
          {range}
        </button>
      ))}
    </div>
  );
}
