// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { WcPairingException, type WcPairingFailure } from '#/core/wallet_connect/wc_pairing_exception';
import { Router } from '#/toolkit/navigation/router';
import { SnackBars } from '#/toolkit/overlays/snack_bars';
import { BroadcastStream } from '#/toolkit/stream';
import { DappPromptHost } from './dapp_prompt_host';

/**
 * 64 hex digits, which the link uses as its topic and as its key.
 */
const topic = 'a1'.repeat(32);
const code = `wc:${topic}@2?relay-protocol=irn&symKey=${topic}`;

/**
 * Read only when the host pairs, so a test can still change it after the setup.
 */
let failure: WcPairingFailure;
let router: Router;
let session: WalletSessionManager;
let links: BroadcastStream<string>;
let said: string[];
let host: DappPromptHost;
beforeEach(() => {
  vi.useFakeTimers();
  failure = 'unavailable';
  const build = () => null;
  const routes = ['/', '/unlock'].map((path) => ({ path, name: path, build }));
  router = new Router({ routes, buildError: build });
  // The host holds links back on this path, so each test decides when they may be answered.
  router.go('/unlock');
  session = new WalletSessionManager();
  links = new BroadcastStream();
  said = [];
  const snackBars = new SnackBars();
  // Listeners may hear of the same notice more than once, so a message counts only if it differs
  // from the last one.
  snackBars.addListener(() => {
    const { message } = snackBars.current ?? {};
    if (message && message !== said.at(-1)) {
      said.push(message);
    }
  });
  // The pairing in use matters only after an `alreadyUsed` failure; with the others the message is
  // shown all the same.
  const service = {
    pair: () => Promise.reject(new WcPairingException(failure)),
    pairingInUse: () => true,
  };
  host = new DappPromptHost({ router, session, links, snackBars, service });
});
afterEach(() => {
  host.stop();
  vi.useRealTimers();
});

// The shop address is no pairing link and leaves no message. An open wallet alone isn't enough
// either: nothing is said until the path has left `/unlock`.
test('links wait for an open wallet, and are answered one after the other', async () => {
  for (const link of [code, 'https://shop.test', `wc:${topic}@1`]) {
    links.emit(link);
  }
  await vi.advanceTimersByTimeAsync(1_000);
  expect(said).toEqual([]);
  session.begin('w', new FakeLifecycleWallet(CoinType.zano));
  await vi.advanceTimersByTimeAsync(1_000);
  expect(said).toEqual([]);
  router.go('/');
  await vi.advanceTimersByTimeAsync(10_000);
  // The first link gives two messages, the notice and then its failure. The third gives one, as it
  // is never paired.
  expect(said).toEqual([
    'Connecting to dApp…',
    "WalletConnect isn't available in this version.",
    'This dApp uses an old version of WalletConnect that no longer works.',
  ]);
});

// Only the notice appears: the failure is `alreadyUsed`, it came by link, and the service says
// that the topic is still in use.
test('a second tap on a link that is being answered says nothing', async () => {
  failure = 'alreadyUsed';
  session.begin('w', new FakeLifecycleWallet(CoinType.zano));
  router.go('/');
  links.emit(code);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(said).toEqual(['Connecting to dApp…']);
});
