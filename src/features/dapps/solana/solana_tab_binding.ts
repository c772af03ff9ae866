import type { DeviceClock } from '#/platform/clock/device_clock';
import type { DappChainTab } from '../frame/dapp_chain';
import { providerScript } from '../frame/page_script_of';
import { ProviderTab, type ProviderTabBridge } from '../frame/provider_tab';
import type { WalletIdentity } from '../frame/wallet_identity';
import source from './solana_page_script.js?raw';
import { solanaChain } from './solana_params';
import { signInFields } from './solana_sign_in';

const handler = 'solanaProviderRequest';
const emitter = '__twSolanaEmit';

interface SolanaTabBindingParts {
  readonly bridge: ProviderTabBridge;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly identity: Pick<WalletIdentity, 'icon' | 'name'>;
  readonly tab: DappChainTab;
}

/** Offers the wallet to the pages of one tab. */
export class SolanaTabBinding extends ProviderTab {
  constructor({ bridge, clock, identity, tab }: SolanaTabBindingParts) {
    const { bridgeToken, id } = tab;
    const { icon, name } = identity;
    const names = { token: bridgeToken, handler, emitter };
    super({
      bridge,
      clock,
      tabId: id,
      bridgeToken,
      userScripts: [providerScript(source, names, { name, icon, chain: solanaChain, signInFields })],
      handler,
      emitter,
    });
  }
}
