import { setTimeout as wait } from 'node:timers/promises';
import type { MoneroSending } from '#/platform/engines/monero_calls';
import { HttpFailure, isUnsent } from '#/platform/http/http_client';
import { lookUpPath, paymentPath, spentPath } from './daemon_paths';
import type { DaemonPost } from './daemon_post';
import type { SignedTransaction } from './signed_transaction';

const tries = 3;
const pauseMs = 1_000;
/** It takes longer only when the device sleeps meanwhile. Then the app decides whether somebody still waits for it. */
const longestMs = 600_000;
const unsent: MoneroSending = {
  outcome: 'unsent',
  reason: "the daemon can't be reached, and nothing was sent",
};
const lost: MoneroSending = { outcome: 'unknown', reason: 'the answer of the daemon timed out' };

/** Nobody waits for more than that. */
const cutShort: MoneroSending = { outcome: 'unknown', reason: 'the wallet has closed' };

/** `status` is there always. A refusal has a text at times, and its reasons as members that are true. */
type Said = Readonly<Record<string, unknown>>;

/** Of a coin. What another payment has that waits for a block is told otherwise. */
const spentInBlock = 1;

/** These say nothing about the transaction itself. */
const noReasons = ['not_relayed', 'untrusted'];

export interface PaymentSending extends MoneroSending {
  /** The transactions that the daemon has now. */
  readonly accepted: readonly string[];
}

/**
 * Hands over what the daemon doesn't have yet. `isAgain`: each is tried once only, because all of it comes again soon.
 * Otherwise the first that fails ends it, so that a refused payment doesn't leave in part.
 */
export async function sendPayment(
  post: DaemonPost,
  transactions: readonly SignedTransaction[],
  isAgain: boolean,
): Promise<PaymentSending> {
  const accepted: string[] = [];
  const failures: MoneroSending[] = [];
  for (const transaction of transactions) {
    const sending = await sendTransaction(post, transaction, isAgain ? 1 : tries);
    if (sending.outcome === 'accepted') {
      accepted.push(transaction.hash);
    } else {
      failures.push(sending);
      if (!isAgain) {
        break;
      }
    }
  }
  const [failure] = failures;
  if (!failure) {
    return { outcome: 'accepted', reason: '', accepted };
  }
  if (accepted.length > 0) {
    return { outcome: 'unknown', reason: `only a part was sent: ${failure.reason}`, accepted };
  }
  return { ...(failures.find(({ outcome }) => outcome !== 'refused') ?? failure), accepted };
}

/** The same transaction can't pay twice, so it is sent again when its answer is lost. */
async function sendTransaction(
  post: DaemonPost,
  { hash, hex }: SignedTransaction,
  tries: number,
): Promise<MoneroSending> {
  const start = Date.now();
  let mayHaveLeft = false;
  for (let made = 0; made < tries; made += 1) {
    if (made > 0) {
      await wait(pauseMs);
      if (Date.now() - start >= longestMs) {
        return lost;
      }
    }
    const answer = await offer(post, hex);
    const isOver = answer.outcome === 'accepted' || answer === cutShort;
    if (isOver || (answer.outcome === 'unsent' && !mayHaveLeft)) {
      return answer;
    }
    // Answers get lost, and daemons refuse what they have already.
    const isThere = await lookUp(post, hash);
    if (isThere) {
      return { outcome: 'accepted', reason: '' };
    }
    if (answer.outcome === 'refused' && isThere === false && !mayHaveLeft) {
      return answer;
    }
    mayHaveLeft = true;
  }
  return lost;
}

async function offer(post: DaemonPost, hex: string): Promise<MoneroSending> {
  try {
    const said = await ask(post, paymentPath, {
      tx_as_hex: hex,
      do_not_relay: false,
      do_sanity_checks: true,
    });
    if (said.status === 'OK') {
      return { outcome: 'accepted', reason: '' };
    }
    if (said.status === 'BUSY') {
      return unsent; // It still fetches blocks, and has looked at nothing.
    }
    return said.status
      ? { outcome: 'refused', reason: `the daemon refused the transaction: ${refusalOf(said)}` }
      : lost;
  } catch (error) {
    if (!(error instanceof HttpFailure)) {
      return lost;
    }
    return error.kind === 'cancelled' ? cutShort : isUnsent(error) ? unsent : lost;
  }
}

/** Whether the daemon has it, waiting or in a block. Null: nobody can tell. */
async function lookUp(post: DaemonPost, hash: string): Promise<boolean | null> {
  try {
    const {
      missed_tx: missed,
      status,
      txs,
    } = await ask(post, lookUpPath, { txs_hashes: [hash], prune: true });
    if (status !== 'OK') {
      return null;
    }
    return Array.isArray(txs) && txs.length > 0 ? true : Array.isArray(missed) ? false : null;
  } catch {
    // The payment is in doubt then, which its sender is told.
    return null;
  }
}

/** These transactions with those of their coins alone that blocks have spent. A daemon that doesn't tell may know of any. */
export async function displacedByBlocks(
  post: DaemonPost,
  transactions: readonly SignedTransaction[],
): Promise<readonly SignedTransaction[]> {
  const images = transactions.flatMap(({ coins }) => coins);
  const said = await ask(post, spentPath, { key_images: images }).catch((): Said => ({}));
  const states = said.spent_status;
  const isSpent = (image: string) => !Array.isArray(states) || states[images.indexOf(image)] === spentInBlock;
  return transactions
    .map((one) => ({ ...one, coins: one.coins.filter(isSpent) }))
    .filter(({ coins }) => coins.length > 0);
}

async function ask(post: DaemonPost, path: string, question: object): Promise<Said> {
  const { body } = await post(path, new TextEncoder().encode(JSON.stringify(question)));
  return JSON.parse(new TextDecoder().decode(body));
}

function refusalOf(said: Said): string {
  const reasons = Object.keys(said).filter((name) => said[name] === true && !noReasons.includes(name));
  return reasons.join(', ').replaceAll('_', ' ') || `${said.reason || said.status}`;
}
