import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { EthPermissionStore } from '#/core/dapps/dapp_permission_store';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { EthProviderBridge } from '../ethereum/eth_provider_bridge';
import type { EthSignApproval, EthTransactionApproval } from '../ethereum/eth_requests';
import type { DappConnectRequest, DappTokenRequest } from '../frame/provider_requests';
import { ProviderPages } from './provider_pages';

export type EthQuestion = DappConnectRequest | DappTokenRequest | EthSignApproval | EthTransactionApproval;

/** The bridge of an open wallet, and a person who says yes to all unless the test says otherwise. */
export function newEthBridge(wallet: WalletBase | null) {
  const session = new WalletSessionManager();
  if (wallet) {
    session.begin('ethereum_1', wallet);
  }
  const permissions = new EthPermissionStore(new FakePreferences());
  const world = {
    session,
    permissions,
    /** All that the person was asked. */
    asked: [] as EthQuestion[],
    answer: async (_: EthQuestion): Promise<boolean | null> => true,
    /** What they were told afterwards. */
    told: [] as string[],
    added: [] as Asset[],
    sounds: 0,
  };
  const bridge = new EthProviderBridge({
    session,
    permissions,
    tokens: () => [VerifiedAssets.usdtOnEthereum],
    addToken: async (token) => void world.added.push(token),
    newPayment: (screen) => newPayment(session, { session: screen }),
    tellElsewhere: (message) => world.told.push(message),
    onSent: () => {
      world.sounds += 1;
    },
  });
  const ask = (question: EthQuestion) => {
    world.asked.push(question);
    return world.answer(question);
  };
  bridge.prompts.install({
    isShown: () => true,
    askToConnect: ask,
    askToSign: ask,
    askToSend: ask,
    askToAddToken: ask,
    tell: (title, message) => world.told.push(title, message),
  });
  return Object.assign(world, { bridge, pages: new ProviderPages(bridge) });
}
