import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { TronPermissionStore } from '#/core/dapps/dapp_permission_store';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { DappApprovalRequest } from '../frame/dapp_approval_request';
import { TronProviderBridge } from '../tron/tron_provider_bridge';
import { ProviderPages } from './provider_pages';

/** The bridge of an open wallet, and a person who says yes to all unless the test says otherwise. */
export function newTronBridge(wallet: WalletBase | null) {
  const clock = new FakeClock();
  const session = new WalletSessionManager();
  if (wallet) {
    session.begin('tron_1', wallet);
  }
  const permissions = new TronPermissionStore(new FakePreferences());
  const world = {
    session,
    permissions,
    clock,
    /** All that the person was asked. */
    asked: [] as DappApprovalRequest[],
    answer: async (_: DappApprovalRequest): Promise<boolean | null> => true,
    added: [] as Asset[],
    /** What they were told afterwards. */
    told: [] as string[],
  };
  const bridge = new TronProviderBridge({
    session,
    permissions,
    clock,
    tokens: () => [VerifiedAssets.usdtOnTron],
    addToken: async (token) => void world.added.push(token),
    tellElsewhere: () => {},
  });
  const ask = (question: DappApprovalRequest) => {
    world.asked.push(question);
    return world.answer(question);
  };
  bridge.prompts.install({
    isShown: () => true,
    askToConnect: ask,
    askToSignMessage: ask,
    askToSignTransaction: ask,
    askToAddToken: ask,
    tell: (title, message) => world.told.push(title, message),
  });
  return Object.assign(world, { bridge, pages: new ProviderPages(bridge) });
}
