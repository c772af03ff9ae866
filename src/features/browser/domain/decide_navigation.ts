import { isAppInstallLink } from '#/core/sharing/is_app_install_link';

export type BrowserNavDecision = 'allow' | 'launchExternal' | 'block';

/** What becomes of a frame that wants to go somewhere. Only the page itself may open other apps. */
export function decideNavigation(url: string, isMainFrame: boolean): BrowserNavDecision {
  if (/^(https?|about):/i.test(url)) {
    return 'allow';
  }
  return isMainFrame && !isAppInstallLink(url) ? 'launchExternal' : 'block';
}
