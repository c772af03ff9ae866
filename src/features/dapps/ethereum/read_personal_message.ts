import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { readableMessageOf } from '../frame/readable_message';
import type { EthCall } from './eth_dapp_wallet';
import type { PersonalMessage } from './eth_requests';
import { messageBytes } from './message_bytes';
import { isOrdinarySignIn, parseSiweMessage, siweDomainMatches } from './parse_siwe_message';
import { isAddressShaped, requireAccount } from './require_account';

const hashLength = 32;
/**
 * What sites have people sign to log in. Whoever tries some billions of orders finds one whose hash passes for a text, but
 * never for such a one.
 */
const plainCode = /^[\w-]*$/;

interface ReadPersonalMessage {
  readonly bytes: Uint8Array;
  readonly subject: PersonalMessage;
}

/** What a page wants signed as a message, and how people see it. Throws an `EthRpcError`. */
export function readPersonalMessage(
  request: EthRpcRequest,
  { address, requester }: Pick<EthCall, 'address' | 'requester'>,
): ReadPersonalMessage {
  const [first, second] = [request.at(0), request.at(1)];
  // Some pages name the account first.
  const isSwapped = !isAddressShaped(second) && isAddressShaped(first);
  const [text, account] = isSwapped ? [second, first] : [first, second];
  requireAccount(account, address, '[message, address]');
  if (typeof text !== 'string') {
    throw EthRpcError.invalidParams('message must be a string');
  }
  const bytes = messageBytes(text);
  const message = readableMessageOf(bytes);
  // Sites also take a sign-in with a control character in it, of which people would see nothing but bytes.
  const signIn = parseSiweMessage(new TextDecoder().decode(bytes));
  const siweDomainMismatch = signIn !== null && !siweDomainMatches(signIn, requester.host);
  const isOrdinary = !message.isHex && isOrdinarySignIn(message.text);
  const siwe = siweDomainMismatch || isOrdinary ? signIn : null;
  const mayBeHash = bytes.length === hashLength && (message.isHex || !plainCode.test(message.text));
  return { bytes, subject: { kind: 'personalSign', message, siwe, siweDomainMismatch, mayBeHash } };
}
