/*
 * Runs a real `WalletsBloc` on fakes that keep their data in the variables below, so a test can
 * set the answers before it adds an event. Before each test one load is settled and `changes`
 * starts empty. From then on `changes` gathers the fields that differ from one state to the next,
 * and `did` the calls that open, start or write. A test adds events, waits with `settle` and
 * compares what was gathered.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { fail, ok, type Result } from '#/core/error/result';
import type { WalletSwitchStart } from '#/core/lifecycle/switch/wallet_switch_controller';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import { WalletRecord } from '#/core/registry/wallet_record';
import { WalletsBloc } from './wallets_bloc';
import {
  WalletDeleteRequested,
  WalletNavigationHandled,
  WalletSwitchRequested,
  WalletsRequested,
  WalletUnlockTargetRequested,
} from './wallets_event';
import { WalletsState } from './wallets_state';

const refused = fail(new WalletRefusedFailure('It did not work.'));

let ids: string[];
let activeWallet: { activeWalletId: string | null; write: (id: string) => Promise<void> };
/**
 * Has no value until a test that requests a switch sets it.
 */
let start: WalletSwitchStart;
let deleted: Result<void>;
/**
 * Lets a test look at the bloc while a wallet is still opening, and then settle how that ends.
 */
let opening: PromiseWithResolvers<Result<void>>;
let did: string[];
let bloc: WalletsBloc;
/** What differs from the state before, one entry for each state. */
let changes: Partial<WalletsState>[];

beforeEach(async () => {
  ids = ['a', 'b', 'c'];
  did = [];
  activeWallet = {
    activeWalletId: 'a',
    // Notes the write a tick late, so a bloc that did not wait for it would be seen.
    // `activeWalletId` stays 'a' all the same.
    write: async (id) => {
      await Promise.resolve();
      did.push(`wrote ${id}`);
    },
  };
  deleted = ok();
  opening = Promise.withResolvers();
  bloc = new WalletsBloc(CoinType.zano, {
    listWallets: {
      // Reads `ids` at each call, so a deletion shows in the next listing.
      call: (coin) => ids.map((id) => new WalletRecord({ id, coin, displayName: id, createdAt: 1 })),
    },
    switchActiveWallet: {
      call: (id) => {
        did.push(`opened ${id}`);
        return opening.promise;
      },
    },
    switchController: {
      start: (id) => {
        did.push(`started ${id}`);
        return start;
      },
    },
    deleteWallet: {
      call: async (id) => {
        if (deleted.ok) {
          ids = ids.filter((other) => other !== id);
        }
        return deleted;
      },
    },
    activeWallet,
  });
  bloc.add(new WalletsRequested({ coin: CoinType.zano }));
  await settle();
  // The states of the first load are left out of what the tests compare.
  changes = [];
  let previous = bloc.state;
  bloc.stream.listen((state) => {
    const before = new Map(Object.entries(previous));
    // Values are compared by identity, so a new array of wallets counts as a change even if it
    // holds the same ones.
    changes.push(
      Object.fromEntries(Object.entries(state).filter(([key, value]) => before.get(key) !== value)),
    );
    previous = state;
  });
});

/**
 * A timer fires after the promise callbacks that are already queued, and those they queue in turn,
 * so the bloc has gone as far as it can without `opening`.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
const shownIds = () => bloc.state.wallets.map(({ id }) => id);

test('the wallets of a coin are listed with the active one', () => {
  expect(bloc.state).toMatchObject({ status: 'loaded', activeId: 'a' });
  expect(shownIds()).toEqual(['a', 'b', 'c']);
});

test.each([
  ['navigateHome', { kind: 'optimistic' }],
  ['switchBusy', { kind: 'busy' }],
] as const)('%s is said in one state only, each time', async (signal, answer) => {
  start = answer;
  bloc.add(new WalletSwitchRequested({ walletId: 'b' }));
  // Neither answer sets `switchingId`, so the second request is not dropped, and the same pair of
  // changes comes twice.
  bloc.add(new WalletSwitchRequested({ walletId: 'b' }));
  await settle();
  const once = [{ [signal]: true }, { [signal]: false }];
  expect(changes).toEqual([...once, ...once]);
});

test('the list waits for a switch that may fail, and takes no other one meanwhile', async () => {
  start = { kind: 'blocking', result: opening.promise };
  bloc.add(new WalletSwitchRequested({ walletId: 'b' }));
  bloc.add(new WalletSwitchRequested({ walletId: 'c' }));
  await settle();
  // The request for 'c' finds `switchingId` set to 'b' and never reaches the controller.
  expect(did).toEqual(['started b']);
  opening.resolve(refused);
  await settle();
  expect(changes).toEqual([
    { switchingId: 'b' },
    { switchingId: null, error: 'It did not work.' },
    { error: null },
  ]);
});

test('after a switch the list stays covered until the screen has followed', async () => {
  start = { kind: 'blocking', result: Promise.resolve(ok()) };
  bloc.add(new WalletSwitchRequested({ walletId: 'b' }));
  await settle();
  expect(changes).toEqual([{ switchingId: 'b' }, { navigateHome: true }, { navigateHome: false }]);
  bloc.add(new WalletNavigationHandled());
  // Going home has left `switchingId` at 'b'. This event clears it, and does so without a wait.
  expect(bloc.state.switchingId).toBeNull();
});

test('the unlock screen comes when it knows which wallet to open', async () => {
  bloc.add(new WalletUnlockTargetRequested({ walletId: 'b' }));
  // The write is still under way here, so nothing may have been noted yet.
  expect(did).toEqual([]);
  await settle();
  bloc.add(new WalletUnlockTargetRequested({ walletId: 'a' }));
  await settle();
  // 'a' is the active wallet already, so nothing is written for it, yet the unlock screen is asked
  // for both times.
  expect(did).toEqual(['wrote b']);
  expect(changes.filter(({ navigateUnlock }) => navigateUnlock)).toHaveLength(2);
});

test('deleting a wallet that is not active, or failing to, changes nothing else', async () => {
  bloc.add(new WalletDeleteRequested({ walletId: 'b' }));
  await settle();
  expect([shownIds(), bloc.state.activeId, did]).toEqual([['a', 'c'], 'a', []]);

  deleted = refused;
  bloc.add(new WalletDeleteRequested({ walletId: 'a' }));
  await settle();
  expect([shownIds(), bloc.state.activeId, did]).toEqual([['a', 'c'], 'a', []]);
  // The first entry is the shorter list after 'b' was deleted. The failure adds its message and
  // the silence after it.
  expect(changes.slice(1)).toEqual([{ error: 'It did not work.' }, { error: null }]);
});

test.each([
  ['opens', ok(), 'b', []],
  ['can’t open', refused, 'a', ['It did not work.']],
])('in place of the deleted active wallet the first other one %s', async (_, result, activeId, errors) => {
  bloc.add(new WalletDeleteRequested({ walletId: 'a' }));
  await settle();
  // The next wallet is opened through `switchActiveWallet`, not through the controller, which
  // would have noted 'started b'.
  expect(did).toEqual(['opened b']);
  expect([shownIds(), bloc.state.switchingId]).toEqual([['b', 'c'], 'b']);
  opening.resolve(result);
  await settle();
  expect(bloc.state).toMatchObject({ activeId, switchingId: null });
  // Entries without an error, and the one that sets it back to null, add nothing here.
  expect(changes.flatMap(({ error }) => error ?? [])).toEqual(errors);
});

test('after the last wallet the list is empty', async () => {
  ids = ['a'];
  bloc.add(new WalletDeleteRequested({ walletId: 'a' }));
  await settle();
  // The fake store still names 'a' as active, so the null in `activeId` has to come from the bloc
  // itself.
  expect(bloc.state).toEqual(WalletsState.initial.copyWith({ status: 'loaded' }));
  expect(did).toEqual([]);
});
