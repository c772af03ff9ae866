/*
 * Hands the shared tab frame what Ethereum needs: its page script as raw text, the handler and
 * emitter names, and the values for that script.
 */
import { type ProviderBinding, ProviderTab } from '../frame/provider_tab';
import { chainIdHex, networkVersion } from './answer_without_wallet';
import source from './ethereum_page_script.js?raw';

/** Gives the pages of one tab `window.ethereum`. */
export class EthTabBinding extends ProviderTab {
  constructor(binding: ProviderBinding) {
    // `chainId` and `networkVersion` come after the spread, so they win over members of the same
    // name in the identity.
    super(binding, {
      handler: 'ethProviderRequest',
      emitter: '__twEthEmit',
      source,
      values: { ...binding.identity, chainId: chainIdHex, networkVersion },
    });
  }
}
