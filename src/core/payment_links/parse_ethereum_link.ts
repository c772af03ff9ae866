import { weiToEthDecimal } from '#/core/money/atomic_to_decimal';
import { CoinType } from '../coins/coin_type';
import { PaymentRequest } from './payment_request';
import { readLinkParameters } from './read_link_parameters';
import { splitOnce } from './split_once';

/** EIP-681: ether for an address, or a call of a token contract's "transfer". */
export function parseEthereumLink(rest: string): PaymentRequest {
  const [target, query] = splitOnce(rest.replace(/^\/\//, ''), '?');
  const [payee, call] = splitOnce(target.trim(), '/');
  const parameters = readLinkParameters(query ?? '');
  const request = PaymentRequest.empty.copyWith({ coin: CoinType.ethereum, chainId: chainIdOf(payee) });
  const address = addressOf(payee);
  if (call === null) {
    const wei = readWei(parameters.get('value'));
    const amount = wei === null ? parameters.get('amount') || null : weiToEthDecimal(wei);
    return request.copyWith({ address, amount });
  }
  const action = call.trim().toLowerCase() || 'call';
  const recipient = parameters.get('address');
  if (action !== 'transfer' || !/^0x[0-9a-fA-F]{40}$/.test(address) || !recipient) {
    return request.copyWith({ action });
  }
  return request.copyWith({
    address: recipient,
    atomicAmount: readWei(parameters.get('uint256'))?.toString() ?? null,
    assetId: `ethereum:${address.toLowerCase()}`,
  });
}

function addressOf(payee: string): string {
  return splitOnce(payee.trim().replace(/^pay-/, ''), '@')[0].trim();
}

function chainIdOf(payee: string): number | null {
  const id = splitOnce(payee, '@')[1]?.trim();
  if (id === undefined) {
    return null;
  }
  return /^\d{1,18}$/.test(id) ? Number(id) : 0;
}

/** An integer, also written like 1.5e18. Null when it is neither or has a fraction. */
function readWei(text = ''): bigint | null {
  if (/^\d+$/.test(text)) {
    return BigInt(text);
  }
  const match = /^(\d+)(?:\.(\d+))?[eE]\+?(\d+)$/.exec(text);
  if (!match) {
    return null;
  }
  const [, whole = '', fraction = '', exponent = ''] = match;
  const zeros = Number(exponent) - fraction.length;
  return Number(exponent) <= 59 && zeros >= 0 ? BigInt(whole + fraction + '0'.repeat(zeros)) : null;
}
