import type { CoinName, CoinType } from '#/core/coins/coin_type';
import type { ActivityKind } from '#/core/wallet/activity_item';
import type { TransferPurpose } from '#/core/wallet/wallet_transfer';
import type { Icon } from '#/design_system/icons/create_icon';
import { ArrowDownIcon, ShieldCheckIcon, SwapHorizontalIcon } from '#/design_system/icons/icons';
import { tint } from '#/design_system/theme/tint';
import { feeOnlyIcon } from './fee_only_icon';
import styles from './type_circle.module.css';

interface TypeCircleProps {
  readonly kind: ActivityKind;
  readonly purpose: TransferPurpose | null;
  readonly isPrivatePayment: boolean;
  /** The chain that it happened on. */
  readonly coin: CoinType;
}

/** On accents far from blue, tinted arrows would say more than their direction. */
const plainCoins: readonly CoinName[] = ['monero', 'bitcoin', 'zcash', 'tron', 'bitcoinCash'];

const tints = {
  '--sent': tint(0xffa9c8f5),
  '--sent-fill': tint(0x333c78c8),
  '--received': 'var(--accent-primary-light)',
  '--received-fill': tint(0x381a86f0),
};

export function TypeCircle({ kind, purpose, isPrivatePayment, coin }: TypeCircleProps) {
  const CircleIcon = isPrivatePayment ? ShieldCheckIcon : iconOf(kind, purpose);
  return (
    <span
      className={styles.circle}
      style={tints}
      data-kind={kind}
      data-plain={plainCoins.includes(coin.name)}
    >
      <CircleIcon size={20} />
    </span>
  );
}

function iconOf(kind: ActivityKind, purpose: TransferPurpose | null): Icon {
  switch (kind) {
    case 'swapped':
      return SwapHorizontalIcon;
    case 'sent':
      return feeOnlyIcon(purpose);
    case 'received':
      return ArrowDownIcon;
  }
}
