/*
 * Joins a `SolanaProviderBridge` to a session, fake preferences and a scripted person, and offers
 * a wallet that answers from recorded samples. Requests of the pages reach the bridge, whose
 * prompts note each question and return the person's answer. `newSolanaBridge` gives back one
 * object that holds the person, the stores, the bridge and the pages.
 */
import { base58, base64 } from '@scure/base';
import { vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SolanaPermissionStore } from '#/core/dapps/dapp_permission_store';
import { newPayment } from '#/core/payments/testing/new_payment';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { SolanaDappReview } from '#/core/wallet/solana/dapp/solana_dapp_sends';
import { parseSolanaWireTransaction } from '#/core/wallet/solana/wire/solana_wire_transaction';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { SignedForPages } from '../solana/signed_for_pages';
import { SolanaProviderBridge } from '../solana/solana_provider_bridge';
import { ProviderPages } from './provider_pages';
import { solanaTrialOf } from './solana_trial_of';
import vectors from './web_app_solana.json';
import { newWillingPerson } from './willing_person';

/**
 * The bridge of an open wallet, and a person who says yes to all unless the test says otherwise. With the preferences of an
 * earlier one it is the same app after a restart.
 */
export function newSolanaBridge(wallet: WalletBase | null, preferences = new FakePreferences()) {
  const { ask, person, prompter } = newWillingPerson('solana_1', wallet);
  const { session } = person;
  const permissions = new SolanaPermissionStore(preferences);
  const signed = new SignedForPages(preferences);
  // `Object.assign` extends `person` itself, so `world` and `person` are one object. A test that
  // replaces `world.answer` changes what `ask` returns from then on.
  const world = Object.assign(person, { preferences, permissions, sounds: 0 });
  const bridge = new SolanaProviderBridge({
    session,
    permissions,
    signed,
    tokens: () => [],
    newPayment: (screen) => newPayment(session, { session: screen }),
    tellElsewhere: (message) => world.told.push(message),
    onSent: () => {
      world.sounds += 1;
    },
  });
  // The four Solana prompts share one `ask`, so `asked` keeps their questions, refusals included,
  // in the order they came.
  bridge.prompts.install({
    ...prompter,
    askToSignMessage: ask,
    askToSignIn: ask,
    askForTransactions: ask,
    showRefusal: ask,
  });
  return Object.assign(world, { bridge, pages: new ProviderPages(bridge) });
}

/** Its node knows the transactions in `web_app_solana.json`. It signs with 64 times the byte 7. */
export function scriptedSolanaWallet() {
  const sampleOf = (bytes: Uint8Array) => {
    // Compares the whole transaction, signatures included: one changed byte makes it unknown, and
    // the simulation throws.
    const sample = vectors.transactions.find(({ transaction }) => transaction === base64.encode(bytes));
    if (!sample) {
      throw new Error('an unknown transaction');
    }
    return sample;
  };
  const signature = new Uint8Array(64).fill(7);
  // The mocks let a test count calls or replace an answer. `sendDappTransaction` sends nothing:
  // its id is the first signature in base58, or the whole transaction if it has no signature.
  return Object.assign(FakeLifecycleWallet.opened(CoinType.solana), {
    address: vectors.wallet,
    readLookupTables: async () => new Map<string, readonly string[]>(),
    simulateDappTransaction: vi.fn(async (_: readonly string[], bytes: Uint8Array) =>
      solanaTrialOf(sampleOf(bytes)),
    ),
    isBlockhashValid: vi.fn(async () => true),
    signBytes: vi.fn(async (_: Uint8Array) => signature),
    signDappTransaction: vi.fn(async (bytes: Uint8Array) => {
      const transaction = parseSolanaWireTransaction(bytes);
      // The signature goes into the wallet's own slot, or into slot 0 when `slotOf` finds none.
      return transaction.withSignature(transaction.slotOf(vectors.wallet) ?? 0, signature);
    }),
    sendDappTransaction: vi.fn(async (_: SolanaDappReview, bytes: Uint8Array) =>
      base58.encode(parseSolanaWireTransaction(bytes).signatures[0] ?? bytes),
    ),
  });
}
