import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletFailure } from '#/core/error/failures';
import { RestoreDiscoveryFailure } from '#/core/error/restore_discovery';
import { fail, ok, type Result } from '#/core/error/result';
import type { RestoreWalletParams } from '#/core/lifecycle/add/restore_wallet_params';
import { restoreHeightEstimatorFor } from '#/core/wallet_data/restore_height_estimator_for';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { RestoreWalletBloc } from './restore_wallet_bloc';
import { RestoreWalletStarted, RestoreWalletSubmitted } from './restore_wallet_event';
import type { RestoreWalletState } from './restore_wallet_state';

let result: Result<void>;
let asked: RestoreWalletParams[];
/**
 * Stays open until a test resolves it, so that the answer can come after a submission.
 */
let hasAppPin: PromiseWithResolvers<boolean>;
let states: RestoreWalletState[];

beforeEach(() => {
  result = ok();
  [asked, states] = [[], []];
  hasAppPin = Promise.withResolvers();
});

const createdAt = Date.parse('2026-08-07');

function newBloc(coin = CoinType.zano): RestoreWalletBloc {
  const bloc = new RestoreWalletBloc({
    identity: { coin, walletId: `${coin.name}_5`, displayName: 'Savings', createdAt },
    hasAppPin: () => hasAppPin.promise,
    restoreWallet: {
      // Reads the result when called, so a test can change it between two tries with one bloc.
      call: async (params) => {
        asked.push(params);
        return result;
      },
    },
  });
  bloc.stream.listen((state) => states.push(state));
  return bloc;
}

const words = (count: number) => Array(count).fill('word').join(' ');
/**
 * Its 25 words suit Zano and Monero; tests for Bitcoin and Zcash put in a phrase of their own
 * length.
 */
const form = new RestoreWalletSubmitted({
  phrase: words(25),
  passphrase: '',
  pin: '123456',
  confirmPin: '123456',
  creationDate: null,
  restoreHeight: null,
});
/**
 * A timeout fires only after the promise callbacks that are already waiting, so the bloc's
 * handlers are through by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

// The rows follow the order of the checks: phrase, height, PIN, confirmation. The Bitcoin row
// breaks the first and the last, and gets the message for the phrase.
test.each([
  [CoinType.zano, { phrase: ' \n ' }, 'Recovery phrase is required', 'other'],
  [CoinType.monero, { phrase: words(23) }, 'Recovery phrase must be 24–26 words (you entered 23)', 'other'],
  [
    CoinType.bitcoin,
    { phrase: words(13), confirmPin: '654321' },
    'Recovery phrase must be 12, 15, 18, 21, or 24 words (you entered 13)',
    'other',
  ],
  // The chains had 3,735,223 and 3,439,663 blocks then.
  [CoinType.monero, { restoreHeight: 3_750_000 }, AddWalletMessages.heightBeyondChain, 'other'],
  [
    CoinType.zcash,
    { phrase: words(24), restoreHeight: 3_460_000 },
    AddWalletMessages.heightBeyondChain,
    'other',
  ],
  [CoinType.zano, { pin: '12345', confirmPin: '' }, 'Enter a 6-digit PIN', 'other'],
  [CoinType.zano, { confirmPin: '654321' }, 'PINs do not match', 'pinMismatch'],
])('%s with %o: %s, each time anew', async (coin, changes, errorMessage, errorKind) => {
  const bloc = newBloc(coin);
  bloc.add(form.copyWith(changes));
  bloc.add(form.copyWith(changes));
  await settled();
  // Two equal submissions must give two states; they differ only in their count of rejections.
  expect(states).toMatchObject(Array(2).fill({ status: 'editing', errorMessage, errorKind }));
  expect(asked).toEqual([]);
});

test('the phrase goes on as one line of unchanged words, the passphrase as it was typed', async () => {
  // One word, 11 and 12 make the 24 that are expected, though tabs, double blanks and a line break
  // lie between them.
  const phrase = `\t Éclair  ${words(11)}\n${words(12)} `;
  newBloc().add(form.copyWith({ phrase, passphrase: ' a  b ' }));
  await settled();
  expect(asked).toMatchObject([
    { walletId: 'zano_5', seedPhrase: `Éclair ${words(23)}`, passphrase: ' a  b ', pin: '123456' },
  ]);
  expect(states.map(({ status }) => status)).toEqual(['restoring', 'restored']);
});

const creationDate = new Date('2021-03-04');
/**
 * Expected heights come from the estimator too, so the table checks which day it is asked for, not
 * how it counts blocks. Days one and 18 days before the wallet's createdAt are estimated as if
 * they were seven days earlier; the one in 2021 is taken as it is.
 */
const estimate = (coin: CoinType, day = creationDate) => restoreHeightEstimatorFor(coin)?.estimate(day);
test.each([
  [CoinType.monero, { creationDate, restoreHeight: 7 }, 7],
  [CoinType.monero, { restoreHeight: 3_735_223 }, 3_735_223],
  [CoinType.monero, { creationDate }, estimate(CoinType.monero)],
  // The device's clock can be ahead, and its owner offline until the chain has passed the start.
  [
    CoinType.monero,
    { creationDate: new Date('2026-08-06') },
    estimate(CoinType.monero, new Date('2026-07-30')),
  ],
  [
    CoinType.zcash,
    { creationDate: new Date('2026-07-20') },
    estimate(CoinType.zcash, new Date('2026-07-13')),
  ],
  [CoinType.zcash, { creationDate, restoreHeight: 0 }, 0],
  [CoinType.monero, {}, null],
  [CoinType.zano, { creationDate, restoreHeight: 7 }, null],
])('%s with %o is scanned from %s', (coin, age, restoreHeight) => {
  newBloc(coin).add(form.copyWith({ phrase: words(24), ...age }));
  expect(asked).toMatchObject([{ restoreHeight }]);
});

test('a failure tells whether the server was at fault, and the next try is for the same wallet', async () => {
  const bloc = newBloc(CoinType.bitcoin);
  for (const failure of [new RestoreDiscoveryFailure('no answer'), new WalletFailure('busy')]) {
    result = fail(failure);
    bloc.add(form.copyWith({ phrase: words(12) }));
    await settled();
  }
  const failures = states.filter(({ status }) => status === 'failure');
  expect(failures.map(({ errorKind }) => errorKind)).toEqual(['serverDidNotAnswer', 'other']);
  expect(asked.map(({ walletId }) => walletId)).toEqual(['bitcoin_5', 'bitcoin_5']);
});

test('an app that has its PIN gets no other one, however late that is known', async () => {
  const bloc = newBloc();
  bloc.add(new RestoreWalletStarted());
  // The answer is still open here, so the PINs are compared. Once it is known, the same bloc takes
  // empty ones and passes null on.
  bloc.add(form.copyWith({ confirmPin: '654321' }));
  expect(bloc.state.errorKind).toBe('pinMismatch');
  hasAppPin.resolve(true);
  await settled();
  bloc.add(form.copyWith({ pin: '', confirmPin: '' }));
  await settled();
  expect(asked).toMatchObject([{ pin: null }]);
  expect(bloc.state).toMatchObject({ status: 'restored', skipPin: true });
});
