/*
 * Holds the tokens that the bridge can pay out, under keys such as "USDC:ETH" or "USDT:TRX". The
 * built-in table is made once, when the module loads. `destinationsFromRegistry` makes a second
 * map from the bridge's own rows, and uses the built-in one to check contracts and to fill in
 * decimals. Ethereum addresses are in lower case in both maps, so they can be compared as plain
 * text.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { JsonObject } from '#/core/utils/json_object';

/** A token that the bridge pays out. */
export interface TindralDollarBridgeDestination {
  readonly chain: 'ETHEREUM' | 'TRON';
  /** The contract; the zero address for ether. */
  readonly address: string;
  /** As the bridge spells it. */
  readonly symbol: string;
  readonly decimals: number;
}

export const etherAddress = `0x${'0'.repeat(40)}`;

/**
 * This and `etherAddress` must stay above the table, which reads them while the module loads.
 * `onEthereum` can stand below it because function declarations are hoisted.
 */
const { daiOnEthereum, usdcOnEthereum, usdtOnEthereum, usdtOnTron } = VerifiedAssets;

/** By the key of the swap asset. */
export const builtInDestinations: ReadonlyMap<string, TindralDollarBridgeDestination> = new Map(
  [
    onEthereum('USDC', 6, usdcOnEthereum.contract ?? ''),
    onEthereum('USDT', 6, usdtOnEthereum.contract ?? ''),
    onEthereum('DAI', 18, daiOnEthereum.contract ?? ''),
    onEthereum('ETH', 18, etherAddress),
    onEthereum('WBTC', 8, '0x2260FAC5E5542a773Aa44fBCfeDf7C193bc2C599'),
    onEthereum('cbBTC', 8, '0xcbB7C0000aB88B473b1f5aFd9ef808440eed33Bf'),
    onEthereum('PAXG', 18, '0x45804880De22913dAFE09f4980848ECE6EcbAf78'),
    onEthereum('AUSD', 6, '0x00000000eFE302BEAA2b3e6e1b18d08D69a9012a'),
    onEthereum('EURC', 6, '0x1aBaEA1f7C830bD89Acc67eC4af516284b1bC33c'),
    onEthereum('wM', 6, '0x437cc33344a0B27A429f795ff6B469C72698B291'),
    onEthereum('RLUSD', 18, '0x8292Bb45bf1Ee4d140127049757C2E0fF06317eD'),
    onEthereum('USDe', 18, '0x4c9EDD5852cd905f086C759E8383e09bff1E68B3'),
    onEthereum('BOLD', 18, '0x6440f144b7e50D6a8439336510312d2F54beB01D'),
    onEthereum('FRAX', 18, '0x853d955aCEf822Db058eb8505911ED77F175b99e'),
    onEthereum('USD0', 18, '0x73A15FeD60Bf67631dC6cd7Bc5B6e8da8190aCF5'),
    onEthereum('EIGEN', 18, '0xec53bF9167f50cDEB3Ae105f56099aaaB9061F83'),
    onEthereum('USDU', 6, '0xe4ca6596D2c28014C6f89964F57838e0bE9f369b'),
    { chain: 'TRON' as const, address: usdtOnTron.contract ?? '', symbol: 'USDT', decimals: 6 },
  ].map((row) => [`${row.symbol.toUpperCase()}:${row.chain === 'TRON' ? 'TRX' : 'ETH'}`, row]),
);

/** What the bridge lists as tokens that it pays out now, by the same keys. */
export function destinationsFromRegistry(
  rows: readonly JsonObject[],
): ReadonlyMap<string, TindralDollarBridgeDestination> {
  const found = new Map<string, TindralDollarBridgeDestination>();
  for (const row of rows) {
    const symbol = `${row.symbol ?? ''}`;
    // Lower case is needed for the comparison with `builtIn.address` and for the pattern below.
    const address = `${row.address ?? ''}`.toLowerCase();
    // Only the key is in upper case: "cbBTC" is found under "CBBTC:ETH", but its `symbol` keeps
    // the bridge's spelling.
    const key = `${symbol.toUpperCase()}:ETH`;
    const builtIn = builtInDestinations.get(key);
    // Our wallets hold this one contract, and whatever else has its name is another token.
    const isKnown = !CuratedSwapAssets.byKey(key)?.walletAsset || builtIn?.address === address;
    // Decimals must be a number, so the text "6" doesn't count and the built-in value steps in. A
    // listed 0 is valid and is kept.
    const decimals = isByte(row.decimals) ? row.decimals : builtIn?.decimals;
    // A row that fails a condition is skipped and the others still count. Of several rows with one
    // key, the first that passes wins.
    if (
      symbol !== '' &&
      /^0x[0-9a-f]{40}$/.test(address) &&
      isKnown &&
      decimals !== undefined &&
      !found.has(key)
    ) {
      found.set(key, { chain: 'ETHEREUM', address, symbol, decimals });
    }
  }
  return found;
}

/**
 * Tron's row doesn't go through here, because the case of letters matters in its Base58 addresses.
 */
function onEthereum(symbol: string, decimals: number, address: string): TindralDollarBridgeDestination {
  return { chain: 'ETHEREUM', address: address.toLowerCase(), symbol, decimals };
}

/**
 * ERC-20 declares decimals as a `uint8`, hence 0 to 255. As a type guard it also lets the caller
 * use the unknown value as a number.
 */
function isByte(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 255;
}
