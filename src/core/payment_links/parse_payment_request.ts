import { CoinType } from '../coins/coin_type';
import { parseEthereumLink } from './parse_ethereum_link';
import { parseSchemeLink } from './parse_scheme_link';
import { parseSolanaLink } from './parse_solana_link';
import { parseWebLink } from './parse_web_link';
import { parseZcashLink } from './parse_zcash_link';
import { PaymentRequest } from './payment_request';
import { refuseProblems } from './refuse_problems';

/** A web page may only claim schemes that begin with "web+". */
const linkPattern = /^(?:web\+)?([a-z][a-z0-9+.-]*):(.*)$/is;

/** Reads an address or a payment link. Never throws: what can't be paid has a `problem` or no address. */
export function parsePaymentRequest(text: string): PaymentRequest {
  const trimmed = text.trim();
  const [, scheme, rest] = linkPattern.exec(trimmed) ?? [];
  if (scheme === undefined || rest === undefined) {
    return PaymentRequest.empty.copyWith({ address: trimmed });
  }
  switch (scheme.toLowerCase()) {
    case 'http':
    case 'https':
      return refuseProblems(null, () => parseWebLink(trimmed));
    case 'wc':
      return PaymentRequest.empty.copyWith({ problem: 'walletConnect' });
  }
  const coin = coinOf(scheme.toLowerCase());
  if (!coin) {
    // Many chains share their form of address with one of ours: what the link asks for would be paid on that one.
    return PaymentRequest.empty.copyWith({ problem: 'unknownNetwork' });
  }
  return refuseProblems(coin, () => parseLinkOf(coin, rest));
}

/** Throws a `PaymentLinkError` for one that can't be paid. */
function parseLinkOf(coin: CoinType, rest: string): PaymentRequest {
  switch (coin) {
    case CoinType.ethereum:
      return parseEthereumLink(rest);
    case CoinType.zcash:
      return parseZcashLink(rest);
    case CoinType.solana:
      return parseSolanaLink(rest);
    default:
      return parseSchemeLink(coin, rest);
  }
}

/** "bitcoin:", and "btc:" as some wallets write before an address to say whose it is. */
function coinOf(scheme: string): CoinType | null {
  return (
    CoinType.values.find(({ name, ticker }) =>
      [name, ticker].some((word) => word.toLowerCase() === scheme),
    ) ?? null
  );
}
