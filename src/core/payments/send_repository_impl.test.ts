/*
 * Runs SendRepositoryImpl over a real session with a fake wallet and checks what its callers are
 * told. The table plants one error in three wallet calls and compares the failure's class after
 * building, submitting and committing. The other tests cover a wallet without rate pricing and the
 * difference between a wrong address and one that could not be checked.
 */
import { expect, test } from 'vitest';
import type { Result } from '#/toolkit/result';
import { nativeAsset } from '../assets/native_asset';
import { CoinType } from '../coins/coin_type';
import { AmountBelowDustException } from '../error/amount_below_dust';
import { NetworkException, WalletException } from '../error/exceptions';
import { PreHf4OutputsException } from '../error/pre_hf4_outputs';
import { SendBlockedException } from '../error/send_blocked';
import { TooManyCoinsException } from '../error/too_many_coins';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  PendingTransactionException,
  TransferRejectedException,
} from '../error/transaction_errors';
import { SessionEngineOps } from '../session/session_engine_ops';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { NoSendOptions } from '../wallet/chain_send_options';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { SendRepositoryImpl } from './send_repository_impl';
import { newPayment } from './testing/new_payment';
import { TransferRequest } from './transfer_request';

const { zano, tron } = CoinType;
const asset = nativeAsset(tron);

/**
 * Payment and repository share one session, so both work on the wallet that is returned here for
 * planting failures.
 */
function open(coin: CoinType) {
  const wallet = FakeLifecycleWallet.opened(coin);
  const session = new WalletSessionManager();
  session.begin('wallet', wallet);
  return {
    wallet,
    payment: newPayment(session),
    repository: new SendRepositoryImpl(new SessionEngineOps(session)),
  };
}

const request = new TransferRequest({
  asset,
  amount: 5n,
  fee: 0n,
  destination: 'somebody',
  comment: '',
  options: NoSendOptions.instance,
});

const record = async () => {};
/**
 * NetworkFailure gives 'Network'. Null counts as 'sent', too, so a payment that was cut short by
 * mistake does not match a row that expects a failure.
 */
const nameOf = (result: Result<unknown, object> | null) =>
  result?.ok !== false ? 'sent' : result.failure.constructor.name.replace('Failure', '');

// The names are those expected from build, submit and commit, in this order.
// ArrivedPaymentException is in no list of sendSteps and yet keeps its own failure, which holds
// only while it extends a listed kind. In the last two rows the text decides: the same
// WalletException with 'x' is a plain TransactionFailure, and a timeout is uncertain only where
// something may have been sent.
test.each<[error: Error, build: string, submit: string, commit: string]>([
  [new NetworkException('x'), 'Network', 'Network', 'Network'],
  [new SendBlockedException('x', 'frozen'), 'SendBlocked', 'SendBlocked', 'SendBlocked'],
  [new TransferRejectedException('x'), 'TransferRejected', 'TransferRejected', 'Transaction'],
  [new PendingTransactionException('x'), 'PendingTransaction', 'PendingTransaction', 'FundsInUse'],
  [new ArrivedPaymentException('x'), 'ArrivedPayment', 'ArrivedPayment', 'ArrivedPayment'],
  [new OutdatedTransactionException('x'), 'Transaction', 'OutdatedTransaction', 'OutdatedTransaction'],
  [new PreHf4OutputsException('x'), 'PreHf4Outputs', 'PreHf4Outputs', 'Transaction'],
  [new AmountBelowDustException('x', asset), 'AmountBelowDust', 'AmountBelowDust', 'Transaction'],
  [new TooManyCoinsException('x', asset, 5n), 'TooManyCoins', 'TooManyCoins', 'Transaction'],
  [new BroadcastUncertainException('x'), 'Transaction', 'BroadcastUncertain', 'BroadcastUncertain'],
  [new WalletException('x'), 'Transaction', 'Transaction', 'Transaction'],
  [new Error('x'), 'Transaction', 'Transaction', 'Transaction'],
  [new WalletException('The data folder is out of reach.'), 'SendBlocked', 'SendBlocked', 'SendBlocked'],
  [new Error('request timed out'), 'Transaction', 'BroadcastUncertain', 'BroadcastUncertain'],
])('%s is told as %s, %s or %s', async (error, ...told) => {
  const { payment, repository, wallet } = open(tron);
  const build = () => repository.buildRatePriced(payment, request, { feeRate: 0 });
  // Each planted failure is used up by one call. The first build takes the one for building, so
  // the second build succeeds and the commit has something to send.
  for (const call of ['buildRatePricedTransfer', 'submitTransfer', 'commit'] as const) {
    wallet.failNext(call, error);
  }
  // The order counts: were the commit's build to run first, it would meet the failure meant for
  // the first entry.
  const results = [
    await build(),
    await repository.submitTransfer(payment, request, record),
    (await build()) && (await repository.commitPending(payment, record)),
  ];
  expect(results.map(nameOf)).toEqual(told);
});

test('a Zano wallet only sends at once', async () => {
  const { payment, repository } = open(zano);
  expect(repository.supportsRatePricing).toBe(false);
  expect(await repository.feeRateEstimates()).toMatchObject({ ok: false });
  // The request is for a Tron asset, which does not matter: without rate pricing the repository
  // answers before it reads the request.
  expect(await repository.buildRatePriced(payment, request, { feeRate: 0 })).toMatchObject({ ok: false });
});

test('an address that could not be checked is no wrong one', async () => {
  const { repository, wallet } = open(tron);
  // A wrong address is a successful check with the value false. Only a check that broke down is a
  // failure.
  expect(await repository.validateAddress('invalid')).toEqual({ ok: true, value: false });
  wallet.failNext('validateAddress', new NetworkException('x'));
  expect(nameOf(await repository.validateAddress('somebody'))).toBe('Network');
  // Validation lists NetworkException alone, so this one falls back to the general WalletFailure.
  wallet.failNext('validateAddress', new BroadcastUncertainException('x'));
  expect(nameOf(await repository.validateAddress('somebody'))).toBe('Wallet');
});
