/*
 * Checks a payment order, then reads the chain, builds, signs and prices it, without sending it.
 * stageTronTransfer refuses what can be judged offline and hands the rest to stageTrx or
 * stageToken, inside a retry for transport trouble. TRX pays both amount and fee from one balance,
 * so a sweep has to search for the amount. A token sweep simply takes the whole token balance,
 * while TRX pays its fee. Errors leave as an AppException, whatever was thrown below.
 */
import { isValidTronAddress } from '../../address/codecs/tron_address';
import type { Asset } from '../../assets/asset';
import { AssetRegistry } from '../../assets/asset_registry';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { AppException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import { SendBlockedException } from '../../error/send_blocked';
import { InsufficientFundsException, TransactionException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { decodeAbiUint } from '../accounts/abi_answers';
import { erc20DecimalsCallData } from '../accounts/erc20_call_data';
import { requireDecimals } from '../accounts/require_decimals';
import type { PaymentTerms } from '../payments/payment_under_way';
import type { RatePricedOrder } from '../wallet_capabilities';
import { type PricedTronTransaction, signTronCall, signTronTransfer } from './sign_tron_transaction';
import { bare, trc20BalanceOfData, trc20TransferData } from './trc20_call_data';
import { readTronAccount } from './tron_account_state';
import { constantCall } from './tron_constant_call';
import { tronFeeLimitSun } from './tron_fee_quote';
import { withTransportRetry } from './tron_node_steps';
import { readTronSender, type TronPaymentParts } from './tron_payment_parts';
import type { StagedTronTransaction } from './tron_pending_transaction';
import { because } from './tron_prices';
import { TronRpcException } from './tron_rpc_exception';
import { tronTokenContractOf } from './tron_token_asset_id';

export type TronTransferOrder = Pick<RatePricedOrder, 'amount' | 'asset' | 'destination' | 'sweep'> &
  PaymentTerms;

/**
 * The recipient is already trimmed and valid here. With isSweep set, the amount carries no meaning
 * and is not read.
 */
interface Transfer {
  readonly amount: bigint;
  readonly recipient: string;
  readonly isSweep: boolean;
}

/**
 * Each try builds and signs a transaction, so this bounds the work when amount and fee keep
 * shifting each other.
 */
const mostSweepTries = 3;

export const trx = nativeAsset(CoinType.tron);

export const movedPermissions =
  "This TRON account's permissions have been moved to another key, so the network will not accept a transfer signed by this wallet";

/** Builds and signs a payment of TRX or a token. */
export async function stageTronTransfer(
  parts: TronPaymentParts,
  { amount, asset, destination, sweep: isSweep = false }: TronTransferOrder,
): Promise<StagedTronTransaction> {
  const contract = tronTokenContractOf(asset.id);
  const isNative = asset.id === trx.id;
  // Past this check a null contract means TRX, and the choice between stageTrx and stageToken
  // below relies on that.
  if (!isNative && contract === null) {
    throw new TransactionException(`This TRON wallet cannot send ${asset.ticker}`);
  }
  const { base58: address } = parts.access.account();
  const recipient = destination.trim();
  if (!isValidTronAddress(recipient)) {
    throw new TransactionException('That is not a valid TRON address');
  }
  // For TRX the contract is null and can't equal a recipient, so this concerns tokens alone.
  if (recipient === contract) {
    throw new SendBlockedException('That address is the token itself, not a wallet', 'mintAddress');
  }
  // A token may be sent to the own address, so the check is limited to TRX.
  if (isNative && recipient === address) {
    throw new TransactionException('TRON does not allow sending TRX to your own address');
  }
  if (!isSweep && amount <= 0n) {
    throw new TransactionException('Enter an amount above zero');
  }
  const transfer = { amount, recipient, isSweep };
  try {
    // The await keeps a rejection inside this try block. Without it the promise would be returned
    // and the catch below would not see the failure. Should the callback run again, it reads the
    // state afresh and signs a new transaction.
    return await withTransportRetry(parts.access, () =>
      contract === null ? stageTrx(parts, transfer) : stageToken(parts, transfer, asset, contract),
    );
  } catch (error) {
    // These already carry a message for the user and a type that callers can tell apart, so they
    // pass unchanged.
    if (error instanceof AppException) {
      throw error;
    }
    throw new TransactionException(
      error instanceof TronRpcException
        ? `The TRON node refused: ${error.message}`
        : `Could not build the TRON transaction: ${error}`,
    );
  }
}

async function stageTrx(
  parts: TronPaymentParts,
  { amount, isSweep, recipient }: Transfer,
): Promise<StagedTronTransaction> {
  const rpc = await parts.access.rpc();
  // The payee is read as well because paying an address that isn't activated yet changes the fee.
  const [sender, payee] = await Promise.all([readTronSender(parts, rpc), readTronAccount(rpc, recipient)]);
  const { balanceSun, ...state } = sender.state;
  if (!state.isActivated) {
    throw new InsufficientFundsException('This TRON address has no TRX yet');
  }
  if (!state.acceptsOwnKey) {
    throw new TransactionException(movedPermissions);
  }
  const activates = !payee.isActivated;
  // Sender state and activation stay fixed across calls, so between the tries of a sweep just the
  // amount and the timestamp differ.
  const sign = (sun: bigint) => signTronTransfer(parts, sender, { amount: sun, to: recipient, activates });
  const staged = isSweep ? sweep(balanceSun, sign) : { amount, ...sign(amount) };
  const { bandwidthBytes, totalSun } = staged.quote;
  // A sweep meets this by construction. For a fixed amount it is the one check against the
  // balance: 5,000,000 sun with a fee of 270,000 needs 5,270,000.
  if (balanceSun < staged.amount + totalSun) {
    throw new InsufficientFundsException('Insufficient funds for this amount plus the network fee');
  }
  AppLogger.d(
    `TRON staged ${staged.signed.txId}: ${staged.amount} sun, fee ${totalSun} sun (${bandwidthBytes} bytes${activates ? ', activates the recipient' : ''})`,
  );
  return { ...staged, asset: trx, address: recipient, call: null, purpose: null };
}

/** The most that the balance can pay. A smaller amount can be a shorter transaction with a smaller fee. */
function sweep(
  balance: bigint,
  sign: (amount: bigint) => PricedTronTransaction,
): PricedTronTransaction & { readonly amount: bigint } {
  // Take a balance of 1,000,000 and a fee of 270,000 for the first try. The whole balance doesn't
  // fit, so 730,000 is next. If its fee is 268,000 it fits and is kept, and 732,000 is tried. With
  // the same fee that leaves exactly 732,000, which becomes the result.
  let best: (PricedTronTransaction & { readonly amount: bigint }) | null = null;
  let amount = balance;
  for (let tries = 0; tries < mostSweepTries && amount > 0n; tries += 1) {
    const priced = sign(amount);
    const rest = balance - priced.quote.totalSun;
    // The amount must fit beside its own fee and beat the last one that did. If a larger try costs
    // more and no longer fits, the earlier result stands.
    if (amount <= rest && amount > (best?.amount ?? 0n)) {
      best = { amount, ...priced };
    }
    // Amount and fee now use up the balance exactly, so another try would sign the same amount
    // again.
    if (rest === amount) {
      break;
    }
    // This can be zero or negative when the fee eats the balance, which ends the loop.
    amount = rest;
  }
  if (!best) {
    throw new InsufficientFundsException('Balance too small to cover the network fee');
  }
  return best;
}

async function stageToken(
  parts: TronPaymentParts,
  { isSweep, recipient, ...transfer }: Transfer,
  asset: Asset,
  contract: string,
): Promise<StagedTronTransaction> {
  const { access, prices } = parts;
  const { base58: owner } = access.account();
  const rpc = await access.rpc();
  const question = { contract, data: trc20BalanceOfData(owner), callValue: 0n };
  // A verified asset brings its decimals along. For others the contract itself is asked, which
  // costs one more request.
  const known = AssetRegistry.verifiedAsset(asset.id);
  const places = { contract, data: bare(erc20DecimalsCallData), callValue: 0n };
  const [sender, held, decimals] = await Promise.all([
    readTronSender(parts, rpc),
    constantCall(rpc, owner, question),
    known ? null : constantCall(rpc, owner, places),
  ]);
  // A reverted answer counts as no answer, so its bytes are never read as a number.
  const told = decimals && !decimals.isReverted ? decodeAbiUint(decimals.resultHex) : null;
  requireDecimals(asset, known?.decimals ?? told);
  const { ticker } = asset;
  if (held.isReverted) {
    throw new TransactionException(
      `The TRON node couldn't read your ${ticker} balance${because(held.message)}`,
    );
  }
  // An answer that can't be decoded counts as an empty balance and ends in the insufficient funds
  // error below.
  const balance = decodeAbiUint(held.resultHex) ?? 0n;
  const amount = isSweep ? balance : transfer.amount;
  // The lower bound also catches a sweep of an empty balance, which the check in stageTronTransfer
  // lets through.
  if (amount <= 0n || amount > balance) {
    throw new InsufficientFundsException(`Insufficient ${ticker} balance for this send`);
  }
  const data = trc20TransferData(recipient, amount);
  const call = { contract, data, callValue: 0n, isTokenTransfer: true };
  // The estimate needs the final call data, so it has to wait until the amount is settled.
  const energy = await prices.callEnergy(rpc, owner, call);
  const feeLimitSun = tronFeeLimitSun(energy.total, sender.fees);
  const priced = signTronCall(parts, sender, { call, energy: energy.caller, feeLimitSun });
  const { bandwidthBytes, energyBurnSun, totalSun } = priced.quote;
  // This compares the limit with the burn in the quote, so it has to follow signing, unlike the
  // check in stageTronCall, which weighs the caller's full energy beforehand.
  if (feeLimitSun < energyBurnSun) {
    throw new TransactionException(
      `This ${ticker} transfer needs more energy than the network fee limit allows, so it would fail on chain`,
    );
  }
  const { acceptsOwnKey, balanceSun, isActivated } = sender.state;
  if (isActivated && !acceptsOwnKey) {
    throw new TransactionException(movedPermissions);
  }
  // The token amount plays no part here, since the fee is paid in TRX. An account can hold tokens
  // without being activated, and it lands here too.
  if (!isActivated || balanceSun < totalSun) {
    throw new NativeFeeShortfallException(
      'Not enough TRX to cover the network fee for this token send',
      trx,
      totalSun,
    );
  }
  AppLogger.d(
    `TRON staged ${priced.signed.txId}: ${amount} ${ticker}, fee ${totalSun} sun (${bandwidthBytes} bytes, energy ${energy.caller}/${energy.total}, limit ${feeLimitSun} sun)`,
  );
  return { ...priced, amount, asset, address: recipient, call, purpose: null };
}
