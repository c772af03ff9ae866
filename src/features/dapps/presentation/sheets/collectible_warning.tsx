/*
 * Shows a note that the amount asked for may name a collectible instead. It appears while no
 * collectible number is given and mayNameCollectible agrees for the amount, decimals and token;
 * otherwise nothing is rendered.
 */
import { ProviderMessages } from '#/l10n/provider_messages';
import { mayNameCollectible, type TokenAmount } from '../../ethereum/may_name_collectible';
import { DappWarning } from './dapp_warning';

interface CollectibleWarningProps extends Pick<TokenAmount, 'amount' | 'decimals' | 'token'> {
  /** Said beside the amount, which then is one. */
  readonly number?: bigint | null;
  readonly viewKey: string;
}

/**
 * The comparison is with null because 0n is a number as well: a plain truth test would show the
 * note beside it.
 */
export function CollectibleWarning({ number = null, viewKey, ...asked }: CollectibleWarningProps) {
  return (
    number === null &&
    mayNameCollectible(asked) && (
      <DappWarning kind="note" text={ProviderMessages.mayBeCollectible} viewKey={viewKey} />
    )
  );
}
