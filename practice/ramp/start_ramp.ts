import { startServer } from '../servers/start_server';
import { startSwaps } from '../swaps/start_swaps';
import type { PayingChains } from '../swaps/swap_side';
import { IpObserver } from './ip_observer';
import { ProviderSite } from './provider_site';
import { rampSettings } from './ramp_settings';

/**
 * The services behind swaps with MoonPay's place, until the running test ends. `settings` lead the app to all of them, and
 * `site.browserFlags` its browser.
 */
export async function startRamp(chains: PayingChains) {
  const { settings, swaps } = await startSwaps(chains);
  const site = await startServer(new ProviderSite(swaps.ramp));
  const observer = IpObserver.canListen ? await startServer(new IpObserver()) : null;
  return { observer, site, swaps, settings: { ...settings, ...rampSettings(observer) } };
}
