import { addressRules } from '#/core/address/address_rules';
import type { CoinName } from '#/core/coins/coin_type';
import { isGatewayZanoAddress } from '#/core/coins/zano_address';
import { AppLogger } from '#/core/utils/logger';

const byNetwork: ReadonlyMap<string, CoinName> = new Map([
  ['ETH', 'ethereum'],
  ['BSC', 'ethereum'],
  ['AVAXC', 'ethereum'],
  ['MATIC', 'ethereum'],
  ['TRX', 'tron'],
  ['BCH', 'bitcoinCash'],
  ['SOL', 'solana'],
  ['ZANO', 'zano'],
]);

/** For networks that aren't listed above. */
const byTicker: ReadonlyMap<string, CoinName> = new Map([
  ['XMR', 'monero'],
  ['BTC', 'bitcoin'],
  ['ZEC', 'zcash'],
]);

export const SwapAddressValidator = {
  /** Whether coins of the asset can arrive there. Null: nobody here can tell, so nothing is held against the address. */
  async validate(ticker: string, address: string, network: string): Promise<boolean | null> {
    const coin = byNetwork.get(network.toUpperCase()) ?? byTicker.get(ticker.toUpperCase());
    if (!coin) {
      return null;
    }
    try {
      const rules = await addressRules[coin]();
      const typed = address.trim();
      return rules.canonical(typed) !== null && !(coin === 'zano' && isGatewayZanoAddress(typed));
    } catch (error) {
      AppLogger.w(`SwapAddressValidator: ${ticker}/${network} check failed: ${error}`);
      return null;
    }
  },
} as const;
