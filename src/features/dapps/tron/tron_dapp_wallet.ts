/*
 * Narrows the TRON wallet to the methods that web apps may call, so code typed with it can't reach
 * others.
 */
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import type { ProviderCall } from '../frame/provider_bridge';

/** What web apps need of the open wallet. */
export type TronDappWallet = WalletBase &
  Pick<
    TronWallet,
    | 'callContract'
    | 'describeTokenContract'
    | 'earlierDappTransaction'
    | 'getTransfersPage'
    | 'quoteDappTransaction'
    | 'signDappTransaction'
    | 'signMessageV2'
    | 'trc10Balance'
  >;

/**
 * The provider's call, bound to that narrowed wallet.
 */
export type TronCall = ProviderCall<TronDappWallet>;
