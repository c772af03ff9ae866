/*
 * Prepares the signing of a message. Text that `parseSecureMessage` finds structured is a sign-in
 * and must pass `check`; other text is signed without those rules. `check` runs while the order is
 * prepared and again as `recheck` right after the yes.
 */
import { base64 } from '@scure/base';
import { hostOf } from '#/core/dapps/host_of';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { CompanionRefusal } from '../companion_refusal';
import { parseSecureMessage } from '../parse_secure_message';
import type { PrepareOrder } from './companion_order';

export const prepareMessageSign: PrepareOrder = async (request, { address, now, origin, wallet }) => {
  const message = textOrEmpty(request.message);
  /** Gives whether somebody signs in with it. Such a message must be in order, and meant for this site and wallet. */
  const check = () => {
    // The clock is read on each run, so a message that was in order when the sheet opened can
    // still be refused after the yes.
    const { isStructured, values } = parseSecureMessage(message, now());
    if (!isStructured) {
      return false;
    }
    if (!values) {
      throw new CompanionRefusal('The message failed security validation and cannot be signed');
    }
    const isOurs =
      values.domain === hostOf(origin) && values.address === address && originOf(values.uri) === origin;
    if (!isOurs) {
      throw new CompanionRefusal('The message payload content is invalid and cannot be signed');
    }
    return true;
  };
  return {
    spending: { kind: 'messageSign', message, isSignIn: check() },
    recheck: check,
    run: () => wallet.invokeRaw('sign_message', { buff: base64.encode(new TextEncoder().encode(message)) }),
    failure: 'An error occurred while signing message',
  };
};

function originOf(address: string): string | null {
  const url = URL.canParse(address) ? new URL(address) : null;
  // Path and query drop away, so only scheme, host and port are compared. An address that cannot
  // be parsed, or has another scheme than http or https, gives null, which equals no origin.
  return url && /^https?:$/.test(url.protocol) ? url.origin : null;
}
