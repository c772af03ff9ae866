import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { doubleHash } from '../../crypto/double_hash';
import { AppException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { errorType } from '../../utils/error_type';
import type { PaymentWish } from '../payments/payment_under_way';
import type { AccountPhrase } from './account_keys';
import { nextChange } from './next_change';
import { planSend, type SendPlan } from './plan_send';
import type { UtxoAccount } from './utxo_account';
import type { UtxoChain } from './utxo_chain';

export interface UtxoOrder {
  /** Null sends all there is. */
  readonly amount: bigint | null;
  /** What locks the payment. */
  readonly destination: Uint8Array;
  /** In satoshis for each virtual byte. */
  readonly feeRate: number;
  readonly wish: PaymentWish;
}

export interface BuiltSend {
  readonly txid: string;
  readonly raw: string;
  readonly plan: SendPlan;
}

interface SendBuilder<Path extends string> {
  readonly account: UtxoAccount;
  readonly chain: UtxoChain<Path>;
  readonly jobs: BackgroundJobs;
  readonly readPhrase: () => Promise<AccountPhrase<Path>>;
}

/** Chooses coins and signs. Nothing is recorded or sent. */
export async function buildSend<Path extends string>(
  { account, chain, jobs, readPhrase }: SendBuilder<Path>,
  { amount, destination, feeRate }: UtxoOrder,
): Promise<BuiltSend> {
  const { coin, dustOf, isSpendable, signJob, withoutWitness } = chain;
  // All change addresses of an account have one form.
  const [changeForm] = account.state.scripts.change;
  if (!changeForm) {
    throw new Error('an account without change addresses');
  }
  const outputTo = (script: Uint8Array) => ({ scriptLength: script.length, minimum: dustOf(script) });
  const plan = planSend({
    coin,
    amount,
    coins: account.ledger.coins.filter(isSpendable),
    givenUp: [...account.givenUp.values()].map(({ coins }) => coins),
    inputSize: account.inputSize,
    feeRate,
    destination: outputTo(destination),
    change: outputTo(hexToBytes(changeForm.script)),
  });
  const change = plan.change === null ? null : nextChange(account, coin.displayName);
  const phrase = await readPhrase();
  const request = { account: phrase, plan, destination: bytesToHex(destination), change };
  const raw = await jobs.run(signJob, request).catch((error) => {
    // Its text may quote the phrase.
    throw error instanceof AppException
      ? error
      : new TransactionException(`Could not build the ${coin.displayName} transaction: ${errorType(error)}`);
  });
  return { txid: doubleHash(withoutWitness(raw)), raw, plan };
}
