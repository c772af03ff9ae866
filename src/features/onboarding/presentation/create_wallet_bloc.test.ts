/*
 * Drives the bloc with real events against fakes of its parts, and compares the whole sequence of
 * states as short strings. The fakes read their variables at the moment of the call, so a test can
 * set `results` or `hasAppPin` although the bloc was made in `beforeEach`. What the bloc asks for
 * is collected in `asked` and `hashes`.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { CreateWalletBloc } from './create_wallet_bloc';
import { CreateWalletPinEntered, CreateWalletPinSubmitted, CreateWalletStarted } from './create_wallet_event';

const identity = { coin: CoinType.zano, walletId: 'zano_5', displayName: 'Zano Wallet', createdAt: 5 };
const busy = fail(new WalletRefusedFailure('A wallet is still opening.'));
/**
 * The message holds a path, and the expected states show that the user gets a general sentence in
 * its place.
 */
const broken = fail(new WalletFailure('Failed to create wallet: Error: /support/wallet_zano_5'));

let hasAppPin: () => Promise<boolean>;
let results: Result<string>[];
let asked: CreateWalletParams[];
let hashes: string[];
let bloc: CreateWalletBloc;
let states: string[];

beforeEach(() => {
  hasAppPin = async () => false;
  [results, asked, hashes, states] = [[], [], [], []];
  bloc = new CreateWalletBloc({
    identity,
    // Wrapped so that the variable is read at each call; passed directly, the function of
    // `beforeEach` would stay for the whole test.
    hasAppPin: () => hasAppPin(),
    createWallet: {
      call: async (params) => {
        asked.push(params);
        // Once the listed results are used up, creating succeeds, so a test lists only the
        // failures that come first.
        return results.shift() ?? ok('secret words');
      },
    },
    pinHasher: { prepare: (pin) => hashes.push(pin), forgetPrepared: () => hashes.push('forgotten') },
  });
  // The trim removes the space that a null message leaves: "pin" and null give "pin".
  bloc.stream.listen(({ status, errorMessage }) => states.push([status, errorMessage].join(' ').trim()));
});

/**
 * Waits for a timer after each event, so that all promises that are already settled have run on
 * before the next event comes.
 */
async function send(...events: Parameters<CreateWalletBloc['add']>[0][]): Promise<void> {
  for (const event of events) {
    bloc.add(event);
    await new Promise((resolve) => setTimeout(resolve));
  }
}
const submit = (pin: string, confirmation: string) => new CreateWalletPinSubmitted({ pin, confirmation });

test('each refused PIN is a state of its own, and a retry makes the same wallet', async () => {
  results = [busy, broken];
  await send(new CreateWalletStarted(), submit('123456', '111111'), submit('123456', '111111'));
  // Both entries are the same, but five digits are too few, so the length is what gets reported.
  await send(submit('12345', '12345'));
  expect(asked).toEqual([]);
  // The three tries meet `busy`, then `broken`, then the success that follows an empty list.
  await send(submit('123456', '123456'), submit('123456', '123456'), submit('123456', '123456'));
  expect(states).toEqual([
    'pin',
    'pin PINs do not match',
    'pin PINs do not match',
    'pin Enter a 6-digit PIN',
    'generating',
    'failure A wallet is still opening.',
    'generating',
    'failure Something went wrong with your wallet. Please try again.',
    'generating',
    'created',
  ]);
  expect(asked.map((params) => ({ ...params }))).toEqual(Array(3).fill({ ...identity, pin: '123456' }));
  expect(bloc.state.skipBiometric).toBe(false);
});

test('where the app has its PIN, the wallet is created at once and without one', async () => {
  hasAppPin = async () => true;
  results = [busy];
  // The second start is the retry after the failure, and goes through the question for the PIN
  // again.
  await send(new CreateWalletStarted(), new CreateWalletStarted());
  expect(states).toEqual([
    'initializing',
    'generating',
    'failure A wallet is still opening.',
    'initializing',
    'generating',
    'created',
  ]);
  expect(asked.map(({ pin }) => pin)).toEqual([null, null]);
  expect(bloc.state.skipBiometric).toBe(true);
});

test('while nobody can say whether there is a PIN, none is chosen and no wallet made', async () => {
  hasAppPin = () => Promise.reject(new Error('unreadable'));
  await send(new CreateWalletStarted());
  // With `skipBiometric` true, the view shows an error with a retry and no PIN entry.
  expect(bloc.state).toMatchObject({ status: 'failure', skipBiometric: true });
  hasAppPin = async () => false;
  await send(new CreateWalletStarted());
  expect(bloc.state).toMatchObject({ status: 'pin', skipBiometric: false, errorMessage: null });
  expect(asked).toEqual([]);
});

test('the hash of a PIN is prepared while the user confirms it, and forgotten with the page', async () => {
  await send(new CreateWalletPinEntered({ pin: '12345x' }), new CreateWalletPinEntered({ pin: '123456' }));
  // Only the complete PIN was hashed; closing adds the last entry.
  bloc.close();
  expect(hashes).toEqual(['123456', 'forgotten']);
});
