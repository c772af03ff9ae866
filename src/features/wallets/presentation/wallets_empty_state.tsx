/*
 * Fills the place of the list when a coin has no wallets: the coin's logo with sparks around it, a
 * headline with the coin's name, and a chip about the keys. The sparks are plain data in `motes`,
 * and the style sheet moves them with the times set here.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { NetworkMessages } from '#/l10n/network_messages';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { TrustChip } from './trust_chip';
import styles from './wallets_empty_state.module.css';

/**
 * A mote is placed from the left or from the right, in pixels; the side that is left out stays
 * unset.
 */
interface MoteSpec {
  readonly left?: number;
  readonly right?: number;
  readonly bottom: number;
  readonly size: number;
  /** The share of white in its colour, in per cent. */
  readonly white: number;
  readonly periodMs: number;
  readonly offsetMs: number;
}

/**
 * `offsetMs` is also the React key, so no two motes may share one.
 */
const motes: readonly MoteSpec[] = [
  { left: 38, bottom: 56, size: 5, white: 35, periodMs: 5000, offsetMs: 200 },
  { right: 44, bottom: 70, size: 4, white: 60, periodMs: 6000, offsetMs: 1600 },
  { left: 70, bottom: 44, size: 3, white: 20, periodMs: 5500, offsetMs: 3000 },
  { right: 66, bottom: 50, size: 4, white: 50, periodMs: 6400, offsetMs: 2200 },
];

export function WalletsEmptyState({ coin }: { coin: CoinType }) {
  return (
    <div className={styles.state}>
      <div className={styles.emblem}>
        <span className={styles.halo} />
        {motes.map((mote) => (
          <Mote key={mote.offsetMs} {...mote} />
        ))}
        <img className={styles.mark} src={coinLogo(coin)} alt="" />
      </div>
      <div className={styles.texts}>
        <h2 className={styles.headline}>{WalletListMessages.xSwapNoWalletsForCoin(coin.displayName)}</h2>
        <p className={styles.body}>{WalletListMessages.emptyBody}</p>
      </div>
      <div className={styles.trust}>
        <TrustChip label={NetworkMessages.keysOnDevice} />
      </div>
    </div>
  );
}

/** A spark that rises from the emblem. */
function Mote({ left, right, bottom, size, white, periodMs, offsetMs }: MoteSpec) {
  // A negative delay starts the animation part of the way through, so the sparks don't set off
  // together: one with a period of 5000 and an offset of 200 begins 0.2 s into its run. A `white`
  // of 35 mixes in 65 per cent of the accent colour.
  return (
    <span
      className={styles.mote}
      style={{
        '--size': `${size}px`,
        left,
        right,
        bottom,
        color: `color-mix(in srgb, #fff ${white}%, var(--accent-primary))`,
        animationDuration: `${periodMs}ms`,
        animationDelay: `-${offsetMs}ms`,
      }}
    />
  );
}
