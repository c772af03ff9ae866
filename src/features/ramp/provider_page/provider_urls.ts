/*
 * Decides by address whether a page is MoonPay's own, and by the requested resources whether a
 * capture may be granted.
 */
import { Env } from '#/config/env';
import type { WebCaptureRequest } from '#/platform/web_views/web_views';

/** Only MoonPay's own pages may look at people and their papers. */
export function isMoonPayPage(address: string | null): boolean {
  if (address === null || !URL.canParse(address)) {
    return false;
  }
  const { protocol, port, username, password, hostname } = new URL(address);
  const domain = Env.moonPayHost;
  // The default port reads as '', so ':443' passes and ':8443' doesn't. The dot before the domain
  // lets 'buy.pay.test' in and keeps 'notpay.test' out.
  return (
    protocol === 'https:' &&
    port === '' &&
    `${username}${password}` === '' &&
    (hostname === domain || hostname.endsWith(`.${domain}`))
  );
}

export function grantsCapture(resources: WebCaptureRequest['resources']): boolean {
  // `every` is true for an empty list, so the length is checked as well.
  return resources.length > 0 && resources.every((resource) => resource === 'camera');
}
