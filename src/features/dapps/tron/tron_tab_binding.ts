import { type ProviderBinding, ProviderTab } from '../frame/provider_tab';
import source from './tron_page_script.js?raw';
import { tronChainId } from './tron_provider_bridge';
import { tronWebName } from './tron_web_bundle';

/** What pages ask about the chain. Never the user's own node, whose address can hold a key. */
export interface TronPageServers {
  readonly node: string;
  readonly eventServer: string;
}

interface TronTabBindingParts extends ProviderBinding {
  /** That of `TronWebBundle`. */
  readonly tronWebScript: string;
  readonly servers: TronPageServers;
}

/** Gives the pages of one tab `window.tron`, and a TronWeb that signs with the wallet. */
export class TronTabBinding extends ProviderTab {
  constructor({ servers, tronWebScript, ...binding }: TronTabBindingParts) {
    super(binding, {
      handler: 'tronProviderRequest',
      emitter: '__twTronEmit',
      libraries: [tronWebScript],
      source,
      values: { ...binding.identity, ...servers, chainId: tronChainId, library: tronWebName },
    });
  }
}
