/*
 * Lays out an asset's page: the hero with the balance, the chart with its range tabs, the actions
 * and the recent section. Figures and callbacks come in as props, and the chosen range is the only
 * state kept here. It goes to the tabs alone, while the chart gets a constant series.
 */
import { useState } from 'react';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { AssetDetailMessages } from '#/l10n/asset_detail_messages';
import { AssetActions, type AssetActionsProps } from './asset_actions';
import type { AssetDetailState } from './asset_detail_cubit';
import styles from './asset_detail_view.module.css';
import { AssetHero } from './asset_hero';
import { AssetPriceChart } from './asset_price_chart';
import { PriceRangeTabs } from './price_range_tabs';

interface AssetDetailViewProps {
  readonly state: AssetDetailState;
  readonly actions: AssetActionsProps;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
}

/** There is no source of past prices. */
const placeholderSeries: readonly number[] = Array(24).fill(1);
/**
 * A position among the labels of PriceRangeTabs, counted from 0, and not a number of days: the
 * second tab is selected at first.
 */
const oneDay = 1;

/** One asset of the wallet. */
export function AssetDetailView({ state, actions, onBack }: AssetDetailViewProps) {
  const [range, setRange] = useState(oneDay);
  return (
    <GlassScaffold>
      <AssetHero {...state} onBack={onBack} />
      <div className={styles.content}>
        <div className={styles.chartCard}>
          <div className={styles.chart}>
            <AssetPriceChart series={placeholderSeries} color="var(--accent-primary)" />
          </div>
          <PriceRangeTabs selected={range} onSelected={setRange} />
        </div>
        <AssetActions {...actions} />
        <section>
          <h2 className={styles.title}>{AssetDetailMessages.recent}</h2>
          <p className={styles.empty}>{AssetDetailMessages.noActivity}</p>
        </section>
      </div>
    </GlassScaffold>
  );
}
