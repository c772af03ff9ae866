/*
 * Narrows the Solana wallet to the methods that page requests work with, and types a provider call
 * by it, so handlers see nothing else.
 */
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { SolanaWallet } from '#/core/wallet/solana/solana_wallet';
import type { ProviderCall } from '../frame/provider_bridge';

/** What web apps need of the open wallet. */
export type SolanaDappWallet = WalletBase &
  Pick<
    SolanaWallet,
    | 'isBlockhashValid'
    | 'readLookupTables'
    | 'sendDappTransaction'
    | 'signBytes'
    | 'signDappTransaction'
    | 'simulateDappTransaction'
  >;

export type SolanaCall = ProviderCall<SolanaDappWallet>;
