import type { Asset } from '#/core/assets/asset';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { mayNameCollectible } from '../../ethereum/may_name_collectible';
import { DappWarning } from './dapp_warning';

interface CollectibleWarningProps {
  /** Null for a token that the wallet doesn't know. */
  readonly token: Asset | null;
  readonly amount: bigint;
  /** Said beside the amount, which then is one. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

export function CollectibleWarning({ amount, number = null, token, viewKey }: CollectibleWarningProps) {
  return (
    number === null &&
    mayNameCollectible(amount, token) && (
      <DappWarning kind="note" text={AccountDappMessages.mayBeCollectible} viewKey={viewKey} />
    )
  );
}
