/*
 * Narrows the Ethereum wallet, in types alone, to the six methods that requests of web apps use,
 * on top of what `WalletBase` has.
 */
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { ProviderCall } from '../frame/provider_bridge';

/** What web apps need of the open wallet. */
export type EthDappWallet = WalletBase &
  Pick<
    EvmWallet,
    | 'describeTokenContract'
    | 'getTransfersPage'
    | 'rpcCall'
    | 'signDigest'
    | 'signPersonalMessage'
    | 'stageDappTransaction'
  >;

export type EthCall = ProviderCall<EthDappWallet>;
