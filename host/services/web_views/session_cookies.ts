import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';

type DevTools = Pick<DevToolsSession, 'call'>;

/** Those without an end date, as `giveSessionCookies` takes them. */
export async function readSessionCookies(devTools: DevTools): Promise<readonly DevToolsValues[]> {
  const { cookies } = await devTools.call('Storage.getCookies');
  return (cookies as readonly DevToolsValues[])
    .filter(({ session }) => session)
    .map(({ domain, expires, session, size, ...cookie }) => {
      const name = String(domain);
      const url = `${cookie.secure ? 'https' : 'http'}://${name.replace(/^\./, '')}`;
      // With a domain it would go to all names below that one, too.
      return { ...cookie, url, ...(name.startsWith('.') ? { domain } : {}) };
    });
}

export async function giveSessionCookies(
  devTools: DevTools,
  cookies: readonly DevToolsValues[],
): Promise<void> {
  // One by one: of several it takes none if it refuses one.
  await Promise.all(
    cookies.map((cookie) => devTools.call('Storage.setCookies', { cookies: [cookie] }).catch(() => {})),
  );
}
