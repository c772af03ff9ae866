/*
 * Stages a contract call: it estimates the energy, derives the fee limit, signs, and then checks
 * that the account can pay. Signing comes before the balance check because the quote depends on
 * the size of the built transaction. A signed transaction that fails a later check is dropped with
 * the exception, so the caller gets one that passed them all.
 */
import type { Asset } from '../../assets/asset';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import { TransactionException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import type { PaymentTerms } from '../payments/payment_under_way';
import type { TransferPurpose } from '../wallet_transfer';
import { signTronCall } from './sign_tron_transaction';
import { movedPermissions, trx } from './stage_tron_transfer';
import type { TronContractCall } from './tron_constant_call';
import { tronFeeLimitSun } from './tron_fee_quote';
import { readTronSender, type TronPaymentParts } from './tron_payment_parts';
import type { StagedTronTransaction } from './tron_pending_transaction';

/**
 * The value is optional in an order, but stageTronCall also demands a TronContractCall, so whoever
 * calls it has to fill the value in, with zero if no TRX goes along.
 */
export interface TronCallOrder extends Omit<TronContractCall, 'callValue'>, PaymentTerms {
  /** In sun. */
  readonly callValue?: bigint;
  /** The most that the call may burn for energy. */
  readonly feeLimitCapSun?: bigint;
  readonly purpose?: TransferPurpose;
  /** What the activity shows that the call spends. */
  readonly spendsAmount?: bigint;
  /**
   * TRX stands in when this is left out.
   */
  readonly spendsAsset?: Asset;
}

/** Builds and signs a call. */
export async function stageTronCall(
  parts: TronPaymentParts,
  { callValue, contract, data, feeLimitCapSun, ...order }: TronCallOrder & TronContractCall,
): Promise<StagedTronTransaction> {
  const { access, prices } = parts;
  const rpc = await access.rpc();
  const sender = await readTronSender(parts, rpc);
  const { address: owner, fees, state } = sender;
  const call = { contract, data, callValue, isTokenTransfer: false };
  const energy = await prices.callEnergy(rpc, owner, call);
  // The limit is set from the total energy, while the caller is charged for energy.caller, which
  // is what the quote uses.
  const feeLimitSun = tronFeeLimitSun(energy.total, fees, feeLimitCapSun);
  // A cap can push the limit below what the caller's share costs. With a share of 50,000 energy at
  // 100 sun the call needs 5,000,000 sun, so a limit of 4,000,000 stops here, before anything is
  // signed.
  if (feeLimitSun < fees.energyFeeSun * energy.caller) {
    throw new TransactionException(
      'This call needs more energy than the network fee limit allows, so it would fail on chain',
    );
  }
  const priced = signTronCall(parts, sender, { call, energy: energy.caller, feeLimitSun });
  // An account that isn't activated skips this and gets the shortfall below, which names the TRX
  // it needs.
  if (state.isActivated && !state.acceptsOwnKey) {
    throw new TransactionException(movedPermissions);
  }
  const { bandwidthBytes, totalSun } = priced.quote;
  // Both the TRX sent along and the fee leave the same balance: 2,000,000 sun sent with a fee of
  // 1,500,000 needs 3,500,000.
  const needed = callValue + totalSun;
  if (!state.isActivated || state.balanceSun < needed) {
    throw new NativeFeeShortfallException(
      'Not enough TRX to cover this call and its network fee',
      trx,
      needed,
    );
  }
  AppLogger.d(
    `TRON staged call ${priced.signed.txId} to ${contract}: sends ${callValue} sun, fee ${totalSun} sun (${bandwidthBytes} bytes, energy ${energy.caller}/${energy.total}, limit ${feeLimitSun} sun)`,
  );
  // The amount and asset are what the activity shows. They come from the order and not from the
  // call value, so a call that sends TRX shows zero unless spendsAmount is given.
  return {
    ...priced,
    amount: order.spendsAmount ?? 0n,
    asset: order.spendsAsset ?? trx,
    address: contract,
    call,
    purpose: order.purpose ?? null,
  };
}
