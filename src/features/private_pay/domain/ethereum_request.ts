/*
 * Decides whether a request on Ethereum can be paid and, where not, which refusal explains it. The
 * checks go from the chain to the address to the token, and the first that fails gives the answer.
 * Payouts are searched before a token is refused; the table of known tokens serves only to name
 * what can't be paid.
 */
import { isValidEvmAddress } from '#/core/address/codecs/is_valid_evm_address';
import { CoinType } from '#/core/coins/coin_type';
import type { PaymentRequest } from '#/core/payment_links/payment_request';
import { PrivatePayPayout } from './private_pay_payout';
import { type PrivatePayResolution, PrivatePayTarget, refused } from './private_pay_resolution';
import { targetOf } from './target_of';

const mainnet = 1;
const assetStart = 'ethereum:';

const chainNames: ReadonlyMap<number | null, string> = new Map([
  [10, 'Optimism'],
  [56, 'BNB Chain'],
  [137, 'Polygon'],
  [324, 'zkSync'],
  [8453, 'Base'],
  [42161, 'Arbitrum'],
  [43114, 'Avalanche'],
  [59144, 'Linea'],
]);

interface KnownToken {
  readonly symbol: string;
  /** Null: on Ethereum. */
  readonly chainId: number | null;
}

/** Tokens that checkouts ask for and nobody here can pay. */
const knownTokens: ReadonlyMap<string, KnownToken> = new Map([
  ['0x833589fcd6edb6e08f4c7c32d4f71b54bda02913', { chainId: 8453, symbol: 'USDC' }],
  ['0x3c499c542cef5e3811e1192ce70d8cc03d5c3359', { chainId: 137, symbol: 'USDC' }],
  ['0xaf88d065e77c8cc2239327c5edb3a432268e5831', { chainId: 42161, symbol: 'USDC' }],
  ['0x6c3ea9036406852006290770bedfcaba0e23a0e8', { chainId: null, symbol: 'PYUSD' }],
]);

/** Who is to be paid by an "ethereum:" link, and in what. */
export function resolveEthereumRequest(request: PaymentRequest, address: string): PrivatePayResolution {
  const { amount, atomicAmount, chainId } = request;
  const token = tokenOf(request);
  const known = token === null ? undefined : knownTokens.get(token);
  // A link that names no chain passes as mainnet. The token is named only if its contract belongs
  // to the chain asked for: the contract listed under 8453 gives Base and USDC with chain 8453,
  // but Optimism and no token with chain 10.
  if (chainId !== null && chainId !== mainnet) {
    const isThere = known?.chainId === chainId;
    return refused('wrongNetwork', {
      network: chainNames.get(chainId),
      token: isThere ? known.symbol : null,
    });
  }
  if (!isValidEvmAddress(address)) {
    return refused('invalidAddress', { network: CoinType.ethereum.displayName });
  }
  // With neither token nor amount the payout stays open for the user to pick. An amount without a
  // token is taken as ether.
  if (token === null) {
    return amount === null && atomicAmount === null
      ? new PrivatePayTarget({ address, network: CoinType.ethereum, payout: null, amount: null })
      : targetOf(PrivatePayPayout.byKey('ETH:ETH'), address, request);
  }
  const payout = PrivatePayPayout.forEthereumToken(token) ?? PrivatePayPayout.byKey(`${token}:ETH`);
  if (payout) {
    return targetOf(payout, address, request);
  }
  // No other chain was named by now, but the contract can still give it away: one known from Base
  // is refused as wrongNetwork, while PYUSD, with chainId null, becomes unsupportedToken.
  return known && known.chainId !== null
    ? refused('wrongNetwork', { network: chainNames.get(known.chainId), token: known.symbol })
    : refused('unsupportedToken', { token: known?.symbol });
}

/** Its contract, or the name that some links have in its place. */
function tokenOf({ assetId, assetTicker }: PaymentRequest): string | null {
  const contract = assetId?.startsWith(assetStart) ? assetId.slice(assetStart.length) : assetTicker;
  // Lowercase like the keys of knownTokens: "ethereum:0xAB" gives "0xab".
  return contract?.toLowerCase() ?? null;
}
