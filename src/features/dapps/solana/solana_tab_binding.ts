/*
 * Gives one tab the Solana page script, with the names and values it works with. The script gets
 * the same chain and sign-in fields that the wallet's side uses, so both keep to one list.
 */
import { type ProviderBinding, ProviderTab } from '../frame/provider_tab';
import type { WalletIdentity } from '../frame/wallet_identity';
import source from './solana_page_script.js?raw';
import { solanaChain } from './solana_params';
import { signInFields } from './solana_sign_in';

interface SolanaTabBindingParts extends Omit<ProviderBinding, 'identity'> {
  readonly identity: Pick<WalletIdentity, 'icon' | 'name'>;
}

/** Offers the wallet to the pages of one tab. */
export class SolanaTabBinding extends ProviderTab {
  constructor(binding: SolanaTabBindingParts) {
    const { icon, name } = binding.identity;
    super(binding, {
      handler: 'solanaProviderRequest',
      emitter: '__twSolanaEmit',
      source,
      values: { name, icon, chain: solanaChain, signInFields },
    });
  }
}
