/*
 * Joins a `TronProviderBridge` to a session, a new permission store and a person whose answers a
 * test can change. Questions end up in `asked`, and tokens that the bridge adds in `added`.
 */
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { TronPermissionStore } from '#/core/dapps/dapp_permission_store';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { TronProviderBridge } from '../tron/tron_provider_bridge';
import { ProviderPages } from './provider_pages';
import { newWillingPerson } from './willing_person';

/** The bridge of an open wallet, and a person who says yes to all unless the test says otherwise. */
export function newTronBridge(wallet: WalletBase | null) {
  // Belongs to the bridge alone. `ProviderPages` has a clock of its own, so moving one leaves the
  // other where it was.
  const clock = new FakeClock();
  const { ask, person, prompter } = newWillingPerson('tron_1', wallet);
  const { session } = person;
  const permissions = new TronPermissionStore(new FakePreferences());
  const world = Object.assign(person, { permissions, clock, added: [] as Asset[] });
  const bridge = new TronProviderBridge({
    session,
    permissions,
    clock,
    tokens: () => [VerifiedAssets.usdtOnTron],
    addToken: async (token) => void world.added.push(token),
    // Dropped, so `told` holds only what the prompter's `tell` puts there.
    tellElsewhere: () => {},
  });
  bridge.prompts.install({
    ...prompter,
    askToSignMessage: ask,
    askToSignTransaction: ask,
    askToAddToken: ask,
  });
  return Object.assign(world, { bridge, pages: new ProviderPages(bridge) });
}
