/*
 * Shows the pool cards and sheets side by side with sample data, for coins that have shielded
 * pools. The cards and the breakdown come once as offered and once busy with hidden amounts; an
 * empty breakdown and the confirmation follow. Nothing here reaches a wallet, as all handlers do
 * nothing.
 */
import { Fragment } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ShieldPlan } from '../../domain/shield_plan';
import { sampleHomeState } from '../../testing/sample_home_state';
import { SheetSample } from '../../testing/sheet_sample';
import { PoolBreakdownView } from './pool_breakdown_view';
import { PoolMigrationCard } from './pool_migration_card';
import { ShieldConfirmView } from './shield_confirm_view';
import { ShieldFundsCard } from './shield_funds_card';

const nothing = () => {};
/**
 * With eight decimals this reads as 1,234,567.12345678 and a fee of 0.00015, so the sheet's title
 * has to cope with a long amount.
 */
const plan = new ShieldPlan({ amount: 1_234_567_12345678n, fee: 15_000n });

export default function PoolsGallery({ coin }: GalleryPageProps) {
  // These views make no sense for a coin without shielded pools, so its page stays empty.
  if (!chainCapabilities[coin.name].shieldedPools) {
    return null;
  }
  const home = sampleHomeState(coin);
  // `migration` can be missing, in which case the card below falls back to
  // `PoolMigrationStatus.none`.
  const { migration, poolBalances, unshieldedBalance } = home;
  // The title is also the React key and part of the sheet's title, so each has to be different.
  const states = [
    { title: 'Offered', hideAmounts: false, busy: false },
    { title: 'Busy, and hidden', hideAmounts: true, busy: true },
  ];
  // The "Empty" sheet gets no `shield`, so it has no such button, and its empty map gives rows of
  // zero.
  return (
    <Samples>
      {states.map(({ title, hideAmounts, busy }) => (
        <Fragment key={title}>
          <Sample title={title}>
            <div style={{ display: 'grid', gap: 16 }}>
              <ShieldFundsCard
                coin={coin}
                amount={unshieldedBalance}
                hideAmounts={hideAmounts}
                busy={busy}
                onShield={nothing}
                onLater={nothing}
              />
              <PoolMigrationCard
                status={migration ?? PoolMigrationStatus.none}
                busy={busy}
                onStep={nothing}
              />
            </div>
          </Sample>
          <SheetSample title={`${title}: the pools`}>
            <PoolBreakdownView
              coin={coin}
              poolBalances={poolBalances}
              unshieldedBalance={unshieldedBalance}
              hideAmounts={hideAmounts}
              shield={{ isBusy: busy, start: nothing }}
              onClose={nothing}
            />
          </SheetSample>
        </Fragment>
      ))}
      <SheetSample title="Empty">
        <PoolBreakdownView
          coin={coin}
          poolBalances={new Map()}
          unshieldedBalance={0n}
          hideAmounts={false}
          onClose={nothing}
        />
      </SheetSample>
      <SheetSample title="To confirm">
        <ShieldConfirmView coin={coin} plan={plan} onAnswer={nothing} />
      </SheetSample>
    </Samples>
  );
}
