/*
 * Lists the servers that wallets of each coin can connect to, and hosts that are no longer in use.
 * The entries are made by `place`, which takes a location first and returns a function for label
 * and URL, so that servers in one region can share a builder. Order carries meaning: the first
 * node of a coin is its default, and `movedZanoHosts` follows the order of the Zano presets, so a
 * change to one list has to be matched in the other.
 */
import type { CoinName } from '#/core/coins/coin_type';

/**
 * A server's URL taken apart, with its location beside it. `scheme`, "://" and `address` joined
 * again give the URL.
 */
export interface PresetNode {
  readonly label: string;
  /** "host:port". */
  readonly address: string;
  /**
   * The part before "://", without the separator: "https", "http" or "ssl" in the presets.
   */
  readonly scheme: string;
  /**
   * Two capital letters such as "KR", or null where the region is wider than one country, as with
   * "Europe".
   */
  readonly countryCode: string | null;
  /**
   * The type allows null, but `place` asks for a string, so the presets here all have one.
   */
  readonly region: string | null;
}

/**
 * These calls run while the module loads, ahead of the place where `place` is written. That works
 * because function declarations are hoisted; as a `const` arrow function it would throw a
 * ReferenceError here.
 */
const multiRegion = place(null, 'Multi-region');
const europe = place(null, 'Europe');
const southKorea = place('KR', 'South Korea');
const unitedStates = place('US', 'United States');
const germany = place('DE', 'Germany');
const canada = place('CA', 'Canada');
const singapore = place('SG', 'Singapore');

/** Where a wallet connects without the user's doing. The first node of a coin is its default. */
export const presetNodes: Readonly<Record<CoinName, readonly PresetNode[]>> = {
  zano: [
    southKorea('Public 3', 'https://zano-kr.rivevir-ovuvor.invalid:443'),
    place('MX', 'Mexico')('Public 4', 'https://zano-mx.rivevir-ovuvor.invalid:443'),
    unitedStates('Public 5', 'https://zano-us.rivevir-ovuvor.invalid:443'),
    place('NL', 'Netherlands')('Public 6', 'https://zano-nl.rivevir-ovuvor.invalid:443'),
    singapore('Public 7', 'https://zano-sg.rivevir-ovuvor.invalid:443'),
    place('ZA', 'South Africa')('Public 8', 'https://zano-za.rivevir-ovuvor.invalid:443'),
  ],
  monero: [
    multiRegion('Cake Wallet (default)', 'http://xmr-node.cakewallet.com:18081'),
    southKorea('Rivevir Ovuvor Seoul', 'https://monero-kr.rivevir-ovuvor.invalid:443'),
    germany('Rivevir Ovuvor Frankfurt', 'https://monero-de.rivevir-ovuvor.invalid:443'),
    unitedStates('Rivevir Ovuvor Atlanta', 'https://monero-us.rivevir-ovuvor.invalid:443'),
  ],
  bitcoin: [
    multiRegion('Cake Wallet', 'ssl://electrum.cakewallet.com:50002'),
    multiRegion('Blockstream', 'ssl://electrum.blockstream.info:50002'),
    singapore('Nunchuk', 'ssl://mainnet.nunchuk.io:52002'),
    canada('Bull Bitcoin', 'ssl://electrum.bullbitcoin.com:50002'),
  ],
  ethereum: [
    multiRegion('PublicNode', 'https://ethereum-rpc.publicnode.com:443'),
    multiRegion('dRPC', 'https://eth.drpc.org:443'),
    multiRegion('Flashbots Protect', 'https://rpc.flashbots.net:443'),
    multiRegion('Tenderly', 'https://mainnet.gateway.tenderly.co:443'),
  ],
  zcash: [
    place(null, 'North America')('zec.rocks North America', 'https://na.zec.rocks:443'),
    europe('zec.rocks Europe', 'https://eu.zec.rocks:443'),
    place(null, 'South America')('zec.rocks South America', 'https://sa.zec.rocks:443'),
    unitedStates('Chainsafe US', 'https://chainsafe-us.invalid:443'),
    europe('Chainsafe Europe', 'https://chainsafe-eu.invalid:443'),
    southKorea('Chainsafe Korea', 'https://chainsafe-kr.invalid:443'),
    multiRegion('Cake Wallet', 'https://cake-wallet-zcash.invalid:443'),
  ],
  tron: [
    multiRegion('PublicNode', 'https://tron-rpc.publicnode.com:443'),
    multiRegion('TronGrid', 'https://api.trongrid.io:443'),
  ],
  bitcoinCash: [
    unitedStates('Imaginary Cash', 'ssl://electrum.imaginary.cash:50002'),
    unitedStates('Soul Dev', 'ssl://bch.soul-dev.com:50002'),
    unitedStates('Blackie', 'ssl://blackie.c3-soft.com:50002'),
    unitedStates('BCH Ninja', 'ssl://cashnode.bch.ninja:50002'),
    canada('Stack Wallet', 'ssl://bitcoincash.stackwallet.com:50002'),
    germany('Velmarde', 'ssl://velmarde.invalid:51002'),
    place('FR', 'France')('Cyberbits', 'ssl://bch.cyberbits.eu:50002'),
    place('SE', 'Sweden')('Kronbit', 'ssl://kronbit.invalid:50002'),
    place('TH', 'Thailand')('Loping', 'ssl://bch.loping.net:50002'),
  ],
  solana: [multiRegion('PublicNode', 'https://solana-rpc.publicnode.com:443')],
};

/** A preset of Solana as well, for those who have a key. */
export const heliusNode = multiRegion('Helius', 'https://mainnet.helius-rpc.com:443');
/**
 * Has neither subdomain nor port, whereas the address of `heliusNode` is
 * "mainnet.helius-rpc.com:443", so the two don't compare as equal strings.
 */
export const heliusDomain = 'helius-rpc.com';

/**
 * Hosts that serve no more: a stored choice of one gives way to the default node. Addresses that were never public
 * have a stand-in here, from the ranges and the domain that are never assigned.
 */
export const retiredNodeHosts: readonly string[] = [
  '203.0.113.1',
  '203.0.113.2',
  '203.0.113.3',
  '203.0.113.4',
  '203.0.113.5',
  'electrum-1.retired.invalid',
  'electrum-2.retired.invalid',
  'electrum-3.retired.invalid',
  'zec.rocks',
  'ap.zec.rocks',
  'chainsafe-jp.invalid',
];

/** Former hosts of the Zano presets, in the order of the presets. */
export const movedZanoHosts: readonly string[] = [
  '192.0.2.3',
  '192.0.2.4',
  '192.0.2.5',
  '192.0.2.6',
  '192.0.2.7',
  '192.0.2.8',
];

/**
 * Binds the location and leaves label and URL to a second call. `southKorea` is kept for several
 * nodes, while `place('MX', 'Mexico')` is called on the spot for one.
 */
function place(countryCode: string | null, region: string) {
  return (label: string, url: string): PresetNode => {
    const [scheme = '', address = ''] = url.split('://');
    return { label, address, scheme, countryCode, region };
  };
}
