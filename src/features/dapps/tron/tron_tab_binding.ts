import type { DeviceClock } from '#/platform/clock/device_clock';
import type { DappChainTab } from '../frame/dapp_chain';
import { providerScript } from '../frame/page_script_of';
import { ProviderTab, type ProviderTabBridge } from '../frame/provider_tab';
import type { WalletIdentity } from '../frame/wallet_identity';
import source from './tron_page_script.js?raw';
import { tronChainId } from './tron_provider_bridge';
import { tronWebName } from './tron_web_bundle';

const handler = 'tronProviderRequest';
const emitter = '__twTronEmit';

/** What pages ask about the chain. Never the user's own node, whose address can hold a key. */
export interface TronPageServers {
  readonly node: string;
  readonly eventServer: string;
}

interface TronTabBindingParts {
  readonly bridge: ProviderTabBridge;
  readonly clock: Pick<DeviceClock, 'elapsed'>;
  readonly identity: WalletIdentity;
  readonly tab: DappChainTab;
  /** That of `TronWebBundle`. */
  readonly tronWebScript: string;
  readonly servers: TronPageServers;
}

/** Gives the pages of one tab `window.tron`, and a TronWeb that signs with the wallet. */
export class TronTabBinding extends ProviderTab {
  constructor({ bridge, clock, identity, servers, tab, tronWebScript }: TronTabBindingParts) {
    const { bridgeToken, id } = tab;
    const names = { token: bridgeToken, handler, emitter };
    const { icon, name, rdns } = identity;
    const { eventServer, node } = servers;
    const values = { name, rdns, icon, chainId: tronChainId, node, eventServer, library: tronWebName };
    super({
      bridge,
      clock,
      tabId: id,
      bridgeToken,
      userScripts: [tronWebScript, providerScript(source, names, values)],
      handler,
      emitter,
    });
  }
}
