import type { Asset } from '#/core/assets/asset';
import { ProviderMessages } from '#/l10n/provider_messages';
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
 * as names, have numbers so large that nobody has as many units of anything. A page can have the wallet know them as tokens.
 */
export function CollectibleWarning({ amount, number = null, token, viewKey }: CollectibleWarningProps) {
  return (
    (token === null || token.decimals === 0) &&
    number === null &&
    (amount < smallNumber || isEffectivelyUnlimitedAllowance(amount)) && (
      <DappWarning kind="note" text={ProviderMessages.mayBeCollectible} viewKey={viewKey} />
    )
  );
}
