/*
 * Prices a ready-built transaction without signing or sending it. The sender's state and the
 * recipient's activation are read together, and refusals that need no simulation come first. A
 * contract call is then run as a constant call in energyOf to learn its energy, which the fee
 * limit must cover. The quote is returned once the balance covers the TRX that leaves plus the
 * fee.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import {
  InsufficientFundsException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { movedPermissions } from './stage_tron_transfer';
import { readTronAccount } from './tron_account_state';
import { constantCall } from './tron_constant_call';
import { quoteTronFee, type TronFeeQuote } from './tron_fee_quote';
import { readTronSender, type TronPaymentParts } from './tron_payment_parts';
import { because } from './tron_prices';
import type { TronRpc } from './tron_rpc_client';
import {
  type TronContractTrigger,
  type TronRawTransaction,
  type TronTransferContract,
  tronSignedBandwidthBytes,
  tronTransactionId,
} from './tron_transaction';

/** What a transaction costs that a web page has built. Throws when it can't be paid or would fail. */
export async function quoteTronDappTransaction(
  parts: TronPaymentParts,
  raw: TronRawTransaction,
): Promise<TronFeeQuote> {
  const { contract } = raw;
  const { base58: own } = parts.access.account();
  if (contract.type !== 'TriggerSmartContract' && contract.to === own) {
    const what = contract.type === 'TransferContract' ? 'TRX' : 'a token';
    throw new TransactionException(`TRON does not allow sending ${what} to your own address`);
  }
  const rpc = await parts.access.rpc();
  const [{ fees, resources, state }, activates] = await Promise.all([
    readTronSender(parts, rpc),
    opensAccount(rpc, contract),
  ]);
  if (!state.isActivated) {
    throw new InsufficientFundsException('This TRON address has no TRX yet');
  }
  if (!state.acceptsOwnKey) {
    throw new TransactionException(movedPermissions);
  }
  const bandwidthBytes = tronSignedBandwidthBytes(raw);
  // This stands for transfers. A contract call replaces it below, once its energy is known.
  let quote = quoteTronFee(fees, resources, { bandwidthBytes, activates });
  // A token transfer moves no TRX, so it counts as zero here and the balance has to cover just the
  // fee.
  let value = contract.type === 'TransferContract' ? contract.amount : 0n;
  if (contract.type === 'TriggerSmartContract') {
    // A missing limit counts as zero, which passes the check below only when the energy costs
    // nothing.
    const feeLimitSun = raw.feeLimitSun ?? 0n;
    const energy = await energyOf(parts, rpc, own, contract);
    // The whole energy is weighed, with nothing taken off for energy the account has available. At
    // 100 sun a unit, 65,000 energy needs a limit of 6,500,000 sun, so 5,000,000 is refused.
    if (feeLimitSun < fees.energyFeeSun * energy) {
      throw new TransactionException(
        'The fee limit this dApp set is too low for the energy this call needs, so it would fail on chain',
      );
    }
    quote = quoteTronFee(fees, resources, { bandwidthBytes, energy, feeLimitSun });
    value = contract.callValue;
  }
  if (state.balanceSun < value + quote.totalSun) {
    throw new InsufficientFundsException('Not enough TRX for this transaction plus the network fee');
  }
  AppLogger.d(
    `TRON dApp quote ${tronTransactionId(raw.bytes)}: fee ${quote.totalSun} sun (${bandwidthBytes} bytes, energy ${quote.energy}, limit ${quote.feeLimitSun})`,
  );
  return quote;
}

async function opensAccount(
  rpc: TronRpc,
  contract: TronTransferContract | TronContractTrigger,
): Promise<boolean> {
  // A contract call stops at the first condition and costs no request, and it counts as activating
  // nobody.
  return contract.type !== 'TriggerSmartContract' && !(await readTronAccount(rpc, contract.to)).isActivated;
}

async function energyOf(
  { prices }: TronPaymentParts,
  rpc: TronRpc,
  owner: string,
  { callValue, contract, data }: TronContractTrigger,
): Promise<bigint> {
  const { energyUsed, isReverted, message } = await constantCall(rpc, owner, {
    contract,
    data: bytesToHex(data),
    callValue,
  });
  // A reverted run has to throw before its energy is used, or a call that fails would get a price.
  if (isReverted) {
    throw new TransferRejectedException(`This transaction would fail on chain${because(message)}`);
  }
  // Without energy there is nothing to share between caller and contract, so the contract's terms
  // are not asked for.
  return energyUsed > 0n
    ? prices.callerEnergy(rpc, owner, await prices.energyTerms(rpc, contract), energyUsed)
    : 0n;
}
