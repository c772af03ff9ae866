import type { IpObserver } from './ip_observer';
import { providerDomain } from './provider_domain';

/** They switch buying and selling on, and lead it to practice. */
export function rampSettings(observer: IpObserver | null): Readonly<Record<string, string>> {
  return {
    RAMP: 'on',
    MOONPAY_HOST: providerDomain,
    MOONPAY_PAGE_HOSTS: `buy.${providerDomain},sell.${providerDomain}`,
    ...(observer && { RAMP_IP_OBSERVER_URL: observer.url }),
  };
}
