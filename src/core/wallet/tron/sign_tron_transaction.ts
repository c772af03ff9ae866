/*
 * Turns a plan into a signed transaction together with its price. The size in bytes, the signature
 * and the quote come from the same raw transaction, so they can't drift apart. Nothing here checks
 * balances or limits or sends anything: callers do that with the quote they get back.
 */
import { callDataBytes } from '../accounts/erc20_call_data';
import type { TronContractCall } from './tron_constant_call';
import { quoteTronFee, type TronFeeQuote } from './tron_fee_quote';
import type { TronPaymentParts, TronSender } from './tron_payment_parts';
import {
  buildTronTransaction,
  type SignedTronTransaction,
  type TronRawTransaction,
  tronSignedBandwidthBytes,
} from './tron_transaction';

/**
 * Another amount, limit or timestamp needs a new one of these, as the quote holds for exactly the
 * bytes that were signed.
 */
export interface PricedTronTransaction {
  readonly signed: SignedTronTransaction;
  readonly quote: TronFeeQuote;
  /** By the clock that only grows. */
  readonly signedAt: number;
}

interface TransferPlan {
  readonly to: string;
  readonly amount: bigint;
  /**
   * This affects the quote alone and is not written into the transaction.
   */
  readonly activates: boolean;
}

interface CallPlan {
  readonly call: TronContractCall;
  /** What the caller is charged. */
  readonly energy: bigint;
  /**
   * This is written into the transaction and also handed to the quote, so both work with the same
   * limit.
   */
  readonly feeLimitSun: bigint;
}

export function signTronTransfer(
  { access, clock }: TronPaymentParts,
  { address: owner, fees, head: block, resources }: TronSender,
  { activates, amount, to }: TransferPlan,
): PricedTronTransaction {
  const contract = { type: 'TransferContract', to, amount } as const;
  const raw = buildTronTransaction({ owner, contract, block, timestampMs: clock.now() });
  const bandwidthBytes = tronSignedBandwidthBytes(raw);
  // The elapsed time is read before signing, since members are evaluated in order, so a later age
  // check can't take the transaction for younger than it is. The timestamp inside the transaction
  // comes from now() instead.
  return {
    signedAt: clock.elapsed(),
    signed: access.account().sign(raw),
    quote: quoteTronFee(fees, resources, { bandwidthBytes, activates }),
  };
}

export function signTronCall(
  parts: TronPaymentParts,
  sender: TronSender,
  { call, energy, feeLimitSun }: CallPlan,
): PricedTronTransaction {
  const raw = buildTronCall(parts, sender, call, feeLimitSun);
  const bandwidthBytes = tronSignedBandwidthBytes(raw);
  return {
    signedAt: parts.clock.elapsed(),
    signed: parts.access.account().sign(raw),
    quote: quoteTronFee(sender.fees, sender.resources, { bandwidthBytes, energy, feeLimitSun }),
  };
}

/**
 * Gives the unsigned call, for a caller that needs its bytes without a signature. The call data
 * arrives as hexadecimal text and is turned into bytes here.
 */
export function buildTronCall(
  { clock }: TronPaymentParts,
  { address: owner, head: block }: TronSender,
  { callValue, contract, data }: TronContractCall,
  feeLimitSun: bigint,
): TronRawTransaction {
  return buildTronTransaction({
    owner,
    contract: { type: 'TriggerSmartContract', contract, data: callDataBytes(data), callValue },
    block,
    timestampMs: clock.now(),
    feeLimitSun,
  });
}
