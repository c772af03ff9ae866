import { addressRules } from '#/core/address/address_rules';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import { isGatewayZanoAddress } from '#/core/coins/zano_address';
import { AppLogger } from '#/core/utils/logger';

/** The networks whose addresses are written like the coin's. What has no list is known by the coin's ticker. */
const networksOf: Record<CoinName, readonly string[]> = {
  zano: ['ZANO'],
  monero: [],
  bitcoin: [],
  ethereum: ['ETH', 'BSC', 'AVAXC', 'MATIC'],
  zcash: [],
  tron: ['TRX'],
  bitcoinCash: ['BCH'],
  solana: ['SOL'],
};

export const SwapAddressValidator = {
  /** Whether coins of the asset can arrive there. Null: nobody here can tell, so nothing is held against the address. */
  async validate(ticker: string, address: string, network: string): Promise<boolean | null> {
    const coin = coinOf(ticker.toUpperCase(), network.toUpperCase());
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

function coinOf(ticker: string, network: string): CoinName | undefined {
  const coins = CoinType.values;
  const coin =
    coins.find(({ name }) => networksOf[name].includes(network)) ??
    coins.find((one) => networksOf[one.name].length === 0 && one.ticker === ticker);
  return coin?.name;
}
