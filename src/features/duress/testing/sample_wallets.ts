import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { WalletRecord } from '#/core/registry/wallet_record';

/** The first one is of the given coin, the others of all coins in turn. Every third has a name as long as people choose. */
export function sampleWallets(count: number, first: CoinType = CoinType.zano): readonly WalletRecord[] {
  return Array.from({ length: count }, (_, index) => {
    const coin = CoinType.values[(first.index + index) % CoinType.values.length] ?? first;
    return new WalletRecord({
      id: `${coin.name}_${index}`,
      coin,
      displayName:
        index % 3 === 1 ? 'Savings for a journey around the whole world' : `${coin.displayName} Wallet`,
      createdAt: 0,
      receiveAddress: sampleAddresses[coin.name],
    });
  });
}
