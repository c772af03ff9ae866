import { providerScript } from '../frame/page_script_of';
import { type ProviderBinding, ProviderTab } from '../frame/provider_tab';
import { chainIdHex, networkVersion } from './answer_without_wallet';
import source from './ethereum_page_script.js?raw';

const handler = 'ethProviderRequest';
const emitter = '__twEthEmit';

/** Gives the pages of one tab `window.ethereum`. */
export class EthTabBinding extends ProviderTab {
  constructor({ bridge, clock, identity, tab }: ProviderBinding) {
    const { bridgeToken, id } = tab;
    const names = { token: bridgeToken, handler, emitter };
    const { icon, name, rdns } = identity;
    super({
      bridge,
      clock,
      tabId: id,
      bridgeToken,
      userScripts: [providerScript(source, names, { name, rdns, icon, chainId: chainIdHex, networkVersion })],
      handler,
      emitter,
    });
  }
}
