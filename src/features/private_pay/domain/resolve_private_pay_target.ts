/*
 * Decides whether the bridge can pay a parsed request, and gives either a target or a refusal with
 * its reason. Problems that the parser found are settled first, then the coin picks the path:
 * Ethereum has a resolver of its own, Tron and the bridge's coins are handled here, and a text
 * without a coin is recognised by the form of its address. The paths in this module that succeed
 * end in targetOf, which reads the amount and refuses a missing payout.
 */
import { AppConstants } from '#/config/app_constants';
import { isValidTronAddress } from '#/core/address/codecs/tron_address';
import { canonical as canonicalBitcoin } from '#/core/address/rules/bitcoin';
import { canonical as canonicalMonero } from '#/core/address/rules/monero';
import { canonical as canonicalZcash } from '#/core/address/rules/zcash';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { zanoAddressPattern } from '#/core/coins/zano_address';
import { PaymentRequest } from '#/core/payment_links/payment_request';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import { resolveEthereumRequest } from './ethereum_request';
import { PrivatePayPayout } from './private_pay_payout';
import { type PrivatePayResolution, refused } from './private_pay_resolution';
import { targetOf } from './target_of';

const usdtOnTron = 'USDT:TRX';
const usdtContract = VerifiedAssets.usdtOnTron.contract;
/**
 * Stands in for the request where there is only an address, so that targetOf finds no amount and
 * leaves it to the user.
 */
const nothingAsked = PaymentRequest.empty;

/**
 * Each rule gives the address in its canonical form, or null when it isn't one. A bridge coin
 * without an entry is never payable, because payeeOf then has no rule to ask.
 */
const coinRules: ReadonlyMap<BridgeCoin, (text: string) => string | null> = new Map([
  [BridgeCoin.btc, canonicalBitcoin],
  [BridgeCoin.xmr, canonicalMonero],
  [BridgeCoin.zec, canonicalZcash],
]);

/** Whom a request asks to pay, and in what, or why that can't be done. */
export function resolvePrivatePayTarget(request: PaymentRequest): PrivatePayResolution {
  const { coin, isSupported, problem } = request;
  // Comes before anything else is read. A text that is no payment code gets another reason than a
  // payment code whose wishes can't be met.
  switch (problem) {
    case null:
      break;
    case 'unknownNetwork':
    case 'walletConnect':
    case 'walletConnectOutdated':
    case 'walletConnectMalformed':
      return refused('notPaymentCode');
    default:
      return refused('unsupportedRequest');
  }
  if (!isSupported) {
    return refused('unsupportedRequest');
  }
  const address = request.address.trim();
  if (address === '') {
    // With a coin but no address it was a payment link, only an incomplete one. Without either it
    // was no payment code at all.
    return refused(coin ? 'unsupportedRequest' : 'notPaymentCode');
  }
  switch (coin) {
    case null:
      return resolveAddress(address);
    case CoinType.zano:
      return refused('zanoAddress');
    case CoinType.ethereum:
      return resolveEthereumRequest(request, address);
    case CoinType.tron:
      return resolveTronRequest(request, address);
  }
  // Coins that the bridge doesn't pay out fall through to a refusal that names their network.
  const payable = BridgeCoin.values.find(({ coinType }) => coinType === coin);
  return payable
    ? resolveCoinRequest(payable, request, address)
    : refused('unsupportedNetwork', { network: coin.displayName });
}

/** An address without a word about its chain. */
function resolveAddress(address: string): PrivatePayResolution {
  if (address.startsWith('@') || zanoAddressPattern.test(address)) {
    return refused('zanoAddress');
  }
  if (AppConstants.addressPatterns.ethereum.test(address)) {
    return resolveEthereumRequest(nothingAsked, address);
  }
  if (isValidTronAddress(address)) {
    return targetOf(PrivatePayPayout.byKey(usdtOnTron), address, nothingAsked);
  }
  // The first coin whose rule accepts the address wins, and the payee goes on in its canonical
  // form, not as typed.
  for (const coin of BridgeCoin.values) {
    const payee = payeeOf(coin, address);
    if (payee !== null) {
      return targetOf(PrivatePayPayout.byKey(coin.assetKey), payee, nothingAsked);
    }
  }
  return refused('notPaymentCode');
}

function resolveTronRequest(request: PaymentRequest, address: string): PrivatePayResolution {
  if (!isValidTronAddress(address)) {
    return refused('invalidAddress', { network: CoinType.tron.displayName });
  }
  const { amount, assetTicker, atomicAmount } = request;
  const usdt = PrivatePayPayout.byKey(usdtOnTron);
  // A bare Tron address is paid in USDT. As soon as the link names TRX or an amount without a
  // token, it means TRX: 'tron:…?amount=5' asks for 5 TRX and must not become 5 USDT.
  if (assetTicker === null || assetTicker === CoinType.tron.ticker) {
    const isForTrx = assetTicker !== null || amount !== null || atomicAmount !== null;
    return isForTrx ? refused('trxAsked') : targetOf(usdt, address, nothingAsked);
  }
  // The ticker may come in any case, but the contract has to match exactly, since case carries
  // meaning in a Tron address.
  const isUsdt = assetTicker.toUpperCase() === 'USDT' || assetTicker === usdtContract;
  return isUsdt ? targetOf(usdt, address, request) : refused('unsupportedToken');
}

function resolveCoinRequest(
  coin: BridgeCoin,
  request: PaymentRequest,
  address: string,
): PrivatePayResolution {
  const { assetId, assetTicker, memo } = request;
  const payee = payeeOf(coin, address);
  if (payee === null) {
    return refused('invalidAddress', { network: coin.coinType.displayName });
  }
  // A ticker that repeats the coin's own symbol is no token. With another one, such as
  // 'asset=USDT' on a Bitcoin link, the amount would be read as bitcoin.
  const isForToken = assetId !== null || (assetTicker !== null && assetTicker !== coin.symbol);
  // A memo is refused rather than dropped: the payee may need it to tell whose payment it is.
  return memo !== null || isForToken
    ? refused('unsupportedRequest')
    : targetOf(PrivatePayPayout.byKey(coin.assetKey), payee, request);
}

/** Null: the bridge can't pay the coin there. */
function payeeOf(coin: BridgeCoin, address: string): string | null {
  // Two gates: the address has to be valid for its chain, and of a form that the bridge pays out
  // to.
  const payee = coinRules.get(coin)?.(address) ?? null;
  return payee !== null && coin.hasPayoutForm(payee) ? payee : null;
}
