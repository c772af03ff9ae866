import { setTimeout as wait } from 'node:timers/promises';
import type { MoneroWalletFull } from 'monero-ts';
import type { BuiltPayment } from './build_payment';
import type { LibraryRequests } from './library_requests';
import { throwWhenBroken } from './throw_when_broken';

const tries = 3;
const pauseMs = 1_000;

export interface SendingFailure {
  /** Says "timed out" where the payment may have left. */
  readonly message: string;
  readonly mayHaveLeft: boolean;
}

/** Null: it was sent. */
export async function sendPayment(
  wallet: MoneroWalletFull,
  requests: LibraryRequests,
  { transactions }: BuiltPayment,
): Promise<SendingFailure | null> {
  for (const [index, { hash, metadata }] of transactions.entries()) {
    // Daemons take again what a block has already, but the library would count its change twice.
    const isInBlock = (await wallet.getTxs({ hash, isConfirmed: true })).length > 0;
    const failure = isInBlock ? null : await sendTransaction(wallet, requests, metadata);
    if (failure) {
      const message = `only a part was sent; the rest timed out or was refused: ${failure.message}`;
      return index === 0 ? failure : { message, mayHaveLeft: true };
    }
  }
  return null;
}

/** The same transaction can't pay twice, so it is sent again when its answer is lost. */
async function sendTransaction(
  wallet: MoneroWalletFull,
  requests: LibraryRequests,
  metadata: string,
): Promise<SendingFailure | null> {
  let mayHaveLeft = false;
  for (let made = 0; made < tries; made += 1) {
    if (made > 0) {
      await wait(pauseMs);
    }
    requests.forgetBroadcast();
    const isSent = await wallet.relayTxs([metadata]).then(
      () => true,
      // The library's error tells nothing; the daemon's answer does.
      (error) => {
        throwWhenBroken(error);
        return false;
      },
    );
    const { broadcast } = requests;
    if (isSent || broadcast === 'accepted') {
      return null;
    }
    if (broadcast !== 'unknown' && !mayHaveLeft) {
      const message =
        broadcast === 'unsent'
          ? "the daemon can't be reached, and nothing was sent"
          : `the daemon refused the transaction: ${broadcast.refusal}`;
      return { message, mayHaveLeft };
    }
    mayHaveLeft = true;
  }
  return { message: 'the answer of the daemon timed out', mayHaveLeft };
}
