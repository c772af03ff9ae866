import type { Asset } from '#/core/assets/asset';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { isEffectivelyUnlimitedAllowance } from '../../ethereum/is_effectively_unlimited_allowance';
import { DappWarning } from './dapp_warning';

/** Nobody takes more units for next to nothing. */
const smallNumber = 10n ** 12n;

interface CollectibleWarningProps {
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  readonly amount: bigint;
  /** Said beside the amount, which then is one. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

/**
 * Collectibles leave by the same calls as other tokens: "7 units" may be the seventh of them, and worth a house. Others, such
 * as names, have numbers so large that nobody has as many units of anything.
 */
export function CollectibleWarning({ amount, number = null, token, viewKey }: CollectibleWarningProps) {
  return (
    token === null &&
    number === null &&
    (amount < smallNumber || isEffectivelyUnlimitedAllowance(amount)) && (
      <DappWarning kind="note" text={AccountDappMessages.mayBeCollectible} viewKey={viewKey} />
    )
  );
}
