/*
 * Checks what a user has entered for a transfer and turns it into a request, or into a failure
 * that names the field at fault. It asks no wallet: the fee and the send options follow from the
 * coin alone. Callers get the builder through its token.
 */
import { token } from '#/toolkit/locator';
import type { Asset } from '../assets/asset';
import type { CoinType } from '../coins/coin_type';
import { ValidationFailure } from '../error/failures';
import { fail, ok, type Result } from '../error/result';
import {
  type ChainSendOptions,
  NoSendOptions,
  ZanoSendOptions,
  ZcashSendOptions,
} from '../wallet/chain_send_options';
import type { PaymentTerms } from '../wallet/payments/payment_under_way';
import { knownFee } from './known_fee';
import { TransferRequest } from './transfer_request';

export interface BuildTransferParams {
  readonly coin: CoinType;
  readonly asset: Asset;
  readonly destination: string;
  readonly amount: bigint;
  readonly terms?: PaymentTerms;
}

/** Puts a transfer together, with the fee as far as it's known before the wallet is asked. */
export class BuildTransfer {
  call({ coin, asset, destination, amount, terms }: BuildTransferParams): Result<TransferRequest> {
    // Trimmed before the check, so blanks alone count as no address, and the request carries the
    // trimmed text. The address's form isn't checked here.
    const address = destination.trim();
    // Comes first, so with both fields wrong only the amount is reported.
    if (amount <= 0n) {
      return fail(new ValidationFailure('Amount must be greater than zero', 'amount'));
    }
    if (address === '') {
      return fail(new ValidationFailure('Destination address is required', 'address'));
    }
    // Zero for a coin without a fixed native fee, which here means not known yet.
    const fee = knownFee(coin);
    const options = optionsOf(coin);
    return ok(new TransferRequest({ asset, destination: address, amount, fee, options, comment: '', terms }));
  }
}

function optionsOf({ name }: CoinType): ChainSendOptions {
  switch (name) {
    case 'zano':
      return new ZanoSendOptions();
    case 'zcash':
      return new ZcashSendOptions();
    default:
      return NoSendOptions.instance;
  }
}

export const buildTransferToken = token<BuildTransfer>('BuildTransfer');
