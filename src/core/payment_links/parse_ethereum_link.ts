import { CoinType } from '../coins/coin_type';
import { weiToEthDecimal } from '../money/atomic_to_decimal';
import { namedAsset, valueOfAny } from './named_asset';
import { PaymentRequest } from './payment_request';
import { readLinkParameters } from './read_link_parameters';
import { splitOnce } from './split_once';

/** EIP-681: ether for an address, or a call of a token contract's "transfer". */
export function parseEthereumLink(rest: string): PaymentRequest {
  const [target, query] = splitOnce(rest.replace(/^\/\//, ''), '?');
  const [payee, call] = splitOnce(target.trim(), '/');
  const parameters = readLinkParameters(query ?? '');
  const chainId = splitOnce(payee, '@')[1] ?? valueOfAny(['chainid'], parameters);
  const request = PaymentRequest.empty.copyWith({ coin: CoinType.ethereum, chainId: readChainId(chainId) });
  const address = addressOf(payee);
  if (call === null) {
    return isCall(parameters)
      ? request.copyWith({ action: 'call' })
      : request.copyWith({ address, ...requestedAmount(parameters) });
  }
  const action = call.trim().toLowerCase() || 'call';
  const recipient = withSmallPrefix(parameters.get('address') ?? '');
  if (action !== 'transfer' || !/^0x[0-9a-fA-F]{40}$/.test(address) || !recipient) {
    return request.copyWith({ action });
  }
  return request.copyWith({
    address: recipient,
    atomicAmount: unitsOf(parameters.get('uint256')),
    assetId: `ethereum:${address.toLowerCase()}`,
  });
}

function addressOf(payee: string): string {
  return withSmallPrefix(splitOnce(payee.trim().replace(/^pay-/i, ''), '@')[0].trim());
}

/** Of a link in capitals. */
function withSmallPrefix(address: string): string {
  return address.replace(/^0X/, '0x');
}

function readChainId(text: string | null): number | null {
  const id = text?.trim();
  if (id === undefined) {
    return null;
  }
  return /^\d{1,18}$/.test(id) ? Number(id) : 0;
}

/** Older links carry what a contract is to do in parameters. Without that, the contract would just keep the money. */
function isCall(parameters: ReadonlyMap<string, string>): boolean {
  return !/^(0x)?$/.test(valueOfAny(['data', 'function'], parameters) ?? '');
}

/** "value" counts the smallest units of whatever the link asks for. */
function requestedAmount(parameters: ReadonlyMap<string, string>): Partial<PaymentRequest> {
  const value = parameters.get('value');
  const units = readWei(value);
  const amount = parameters.get('amount') || null;
  const named = namedAsset(CoinType.ethereum, parameters);
  // Some wallets write the contract of ether as zeros.
  const assetTicker = named !== null && /^0x0*$/.test(named) ? null : named;
  if (units === null && amount !== null) {
    return { assetTicker, amount };
  }
  return assetTicker === null && units !== null
    ? { amount: weiToEthDecimal(units) }
    : { assetTicker, atomicAmount: unitsOf(value) };
}

/** What can't be read is handed on: it still asks for an amount, and no other one may take its place. */
function unitsOf(text = ''): string | null {
  return readWei(text)?.toString() ?? (text || null);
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
