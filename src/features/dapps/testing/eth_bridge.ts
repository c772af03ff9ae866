import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { EthPermissionStore } from '#/core/dapps/dapp_permission_store';
import { newPayment } from '#/core/payments/testing/new_payment';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { EthProviderBridge } from '../ethereum/eth_provider_bridge';
import type { EthSignApproval, EthTransactionApproval } from '../ethereum/eth_requests';
import type { DappConnectRequest, DappTokenRequest } from '../frame/provider_requests';
import { ProviderPages } from './provider_pages';
import { newWillingPerson } from './willing_person';

export type EthQuestion = DappConnectRequest | DappTokenRequest | EthSignApproval | EthTransactionApproval;

/** The bridge of an open wallet, and a person who says yes to all unless the test says otherwise. */
export function newEthBridge(wallet: WalletBase | null) {
  const { ask, person, prompter } = newWillingPerson<EthQuestion>('ethereum_1', wallet);
  const { session } = person;
  const permissions = new EthPermissionStore(new FakePreferences());
  const tokens: Asset[] = [VerifiedAssets.usdtOnEthereum];
  const clock = new FakeClock();
  // `Object.assign` extends the person itself, so `world` and `person` are one object.
  const world = Object.assign(person, { permissions, tokens, added: [] as Asset[], sounds: 0 });
  const bridge = new EthProviderBridge({
    session,
    permissions,
    clock,
    // Hands out the live array: a token that a test pushes to `tokens` is there at the next call.
    // One that the bridge adds goes to `added` and doesn't become known by itself.
    tokens: () => tokens,
    addToken: async (token) => void world.added.push(token),
    newPayment: (screen) => newPayment(session, { session: screen }),
    tellElsewhere: (message) => world.told.push(message),
    onSent: () => {
      world.sounds += 1;
    },
  });
  // These questions share one `ask`, so a test sees them through the same person.
  bridge.prompts.install({
    ...prompter,
    askToSign: ask,
    askToSend: ask,
    askToAddToken: ask,
  });
  return Object.assign(world, { bridge, pages: new ProviderPages(bridge) });
}
