/*
 * Stages a payment of SOL: reads both accounts, rules out those that can't send or receive, tries
 * the payment out for its fee and then settles the amount. The fee is known only after the trial,
 * so a sweep is tried with a provisional amount and gets its real one afterwards. Both sides are
 * held to the rent minimum, the sender for what is left and a new recipient for what arrives.
 */
import { SendBlockedException } from '../../../error/send_blocked';
import { InsufficientFundsException, TransactionException } from '../../../error/transaction_errors';
import { isJsonObject } from '../../../utils/json_object';
import { confirmed, pairIn } from '../rpc/solana_answers';
import type { SolanaAccess } from '../solana_access';
import { bytesIn, SolanaAccountState } from '../solana_account_state';
import { lamportsInFlight } from '../state/solana_holdings';
import { priceSolanaSend } from './price_solana_send';
import { rentRefusal } from './rent_refusal';
import { signatureFee, startPricing } from './solana_fees';
import { notEnoughSol } from './solana_send_refusals';
import type { SolanaSendOrder, StagedSolanaSend } from './staged_solana_send';

/** Tells the kind of a Token-2022 account. */
const kindOffset = 165;
/**
 * Token-2022 accounts carry this mark at `kindOffset`, whereas a plain mint ends at 82 bytes and
 * has to be told by its size.
 */
const mintMark = 1;
const plainMintSize = 82;

export async function stageSolTransfer(
  access: SolanaAccess,
  { asset, memo, recipient, references, sweep, ...order }: SolanaSendOrder,
): Promise<StagedSolanaSend> {
  const state = access.state();
  const { address } = state;
  const isToSelf = recipient === address;
  const rpc = await access.rpc();
  // Not awaited here, so the price is worked out while the accounts are being read.
  const pricing = startPricing(access, [address, recipient]);
  // One byte of data is enough, as it serves only to tell a mint from a token account.
  const accountsCall = [
    'getMultipleAccounts',
    [
      [address, recipient],
      { encoding: 'base64', ...confirmed, dataSlice: { offset: kindOffset, length: 1 } },
    ],
  ] as const;
  // The rent calls travel in the same batch, and their answers, all after the first, go back to
  // `rentMinimum.read`.
  const [accounts, ...rent] = await rpc.batch([accountsCall, ...access.rentMinimum.calls]);
  const [senderValue, recipientValue] = pairIn(accounts);
  const sender = SolanaAccountState.fromValue(senderValue);
  const receiver = SolanaAccountState.fromValue(recipientValue);
  const rentMinimum = access.rentMinimum.read(rent);
  if (!sender) {
    throw new InsufficientFundsException('This Solana address holds no SOL yet');
  }
  if (!sender.isPlainWallet) {
    throw new TransactionException(
      'This Solana account was handed to a program by an earlier transaction, so it can no longer pay fees or send SOL',
    );
  }
  if (!isToSelf && receiver?.isTokenAccount) {
    throw tokenProgramRefusal(receiver, recipientValue);
  }
  const isFirstPayment = !isToSelf && !receiver;
  // A sweep can't be judged yet because its amount still lacks the fee; the same check comes again
  // below.
  if (!sweep && isFirstPayment && order.amount < rentMinimum) {
    throw rentRefusal('recipient', rentMinimum);
  }
  // Earlier payments that are still under way have a claim on part of the balance.
  const spendable = sender.lamports - lamportsInFlight(state);
  const planFor = (lamports: bigint) => ({
    payment: { kind: 'sol', recipient, lamports } as const,
    references,
    memo,
  });
  // A sweep is tried with all but the signature fee. With 5_000 for that fee and 1_000_000
  // spendable, the trial sends 995_000.
  const trialAmount = sweep ? spendable - signatureFee : order.amount;
  if (trialAmount <= 0n) {
    throw notEnoughSol();
  }
  const trial = { payer: address, plan: planFor(trialAmount), rentMinimum };
  const { costs } = await priceSolanaSend(rpc, trial, pricing);
  const { fee } = costs;
  // If the trial then finds a fee of 6_000, the sweep in that example sends 994_000 and leaves
  // nothing.
  const amount = sweep ? spendable - fee : order.amount;
  if (amount <= 0n || amount + fee > spendable) {
    throw notEnoughSol();
  }
  // A payment to oneself costs only the fee. What is left must be nothing at all or at least the
  // rent minimum: with a minimum of 890_880, 0 passes and 500_000 is refused.
  const left = spendable - (isToSelf ? 0n : amount) - fee;
  if (left > 0n && left < rentMinimum) {
    throw rentRefusal('sender', rentMinimum);
  }
  if (isFirstPayment && amount < rentMinimum) {
    throw rentRefusal('recipient', rentMinimum);
  }
  return {
    asset,
    to: recipient,
    amount,
    setup: 0n,
    recipientGets: null,
    plan: planFor(amount),
    ...costs,
  };
}

/**
 * The data was cut to the byte at `kindOffset`, so `kind` is that byte, or undefined for an
 * account that ends before it. Without the size check a plain mint would pass for a token account.
 */
function tokenProgramRefusal({ space }: SolanaAccountState, value: unknown): SendBlockedException {
  const [kind] = bytesIn(isJsonObject(value) ? value.data : null);
  return space === plainMintSize || kind === mintMark
    ? new SendBlockedException('That address is a token mint, not a wallet', 'mintAddress')
    : new SendBlockedException('That address is a token account, not a wallet', 'tokenAccount');
}
