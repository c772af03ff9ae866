import type { CoinName } from '../coins/coin_type';
import type { KeyFileKind } from '../keystore/wallet_keys';

/**
 * How to read the key file of a wallet that is closed, and to prove what was read. Null: the chain's engine keeps the keys.
 *
 *     const keys = await new KeyFile(files, kind).read({ path, password });
 *     const address = await kind.firstAddress(keys, jobs);
 */
export const keyFiles: Readonly<Record<CoinName, (() => Promise<KeyFileKind>) | null>> = {
  zano: null,
  monero: null,
  bitcoin: async () => (await import('../wallet/bitcoin/bitcoin_chain')).bitcoinChain.keyFile,
  ethereum: async () => (await import('../wallet/evm/evm_key_file')).evmKeyFile,
  zcash: async () => (await import('../wallet/zcash/zcash_key_file')).zcashKeyFile,
  tron: async () => (await import('../wallet/tron/tron_key_file')).tronKeyFile,
  bitcoinCash: async () =>
    (await import('../wallet/bitcoin_cash/bitcoin_cash_chain')).bitcoinCashChain.keyFile,
  solana: async () => (await import('../wallet/solana/keys/solana_key_file')).solanaKeyFile,
};
