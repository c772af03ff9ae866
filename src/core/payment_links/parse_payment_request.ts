import { CoinType } from '../coins/coin_type';
import { parseEthereumLink } from './parse_ethereum_link';
import { parseSchemeLink } from './parse_scheme_link';
import { parseSolanaLink } from './parse_solana_link';
import { parseWebLink } from './parse_web_link';
import { parseZcashLink } from './parse_zcash_link';
import { PaymentRequest } from './payment_request';

/** Reads an address or a payment link. Never throws: what can't be paid has a `problem` or no address. */
export function parsePaymentRequest(text: string): PaymentRequest {
  const trimmed = text.trim();
  const colon = trimmed.indexOf(':');
  if (colon <= 0) {
    return PaymentRequest.empty.copyWith({ address: trimmed });
  }
  const rest = trimmed.slice(colon + 1);
  switch (trimmed.slice(0, colon).toLowerCase()) {
    case 'http':
    case 'https':
      return parseWebLink(trimmed);
    case 'zano':
      return parseSchemeLink(CoinType.zano, rest);
    case 'monero':
      return parseSchemeLink(CoinType.monero, rest);
    case 'bitcoin':
      return parseSchemeLink(CoinType.bitcoin, rest);
    case 'tron':
      return parseSchemeLink(CoinType.tron, rest);
    case 'bitcoincash':
      return parseSchemeLink(CoinType.bitcoinCash, rest);
    case 'ethereum':
      return parseEthereumLink(rest);
    case 'zcash':
      return parseZcashLink(rest);
    case 'solana':
      return parseSolanaLink(rest);
    case 'wc':
      return PaymentRequest.empty.copyWith({ problem: 'walletConnect' });
    default:
      return parseSchemeLink(null, rest);
  }
}
