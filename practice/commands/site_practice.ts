/*
 * Serves the practice pages on one port, prints their addresses, and then lets typed lines change
 * how the running site answers. It reads the lines itself instead of using servePracticeNode, so
 * it has only the two troubles below.
 */
import { createInterface } from 'node:readline';
import { PracticeSite } from '../sites/practice_site';

const usualPort = 21_011;

/** Serves pages of strangers until the process ends. */
export async function servePages(port = usualPort): Promise<void> {
  const site = new PracticeSite();
  await site.start(port);
  console.info(`Pages of strangers, for the browser in the app. With another port ("site 21020") they are another site. Their own page
leads to all:
  ${site.page('/')}
  ${site.page('/shop')}      what people do on a page
  ${site.page('/zano')}      a web app for Zano wallets, built with the library that they use
  ${site.page('/requests')}  a button for each request of such an app; "#to=<address>" says whom to pay
  ${site.page('/hostile')}   a hostile page; "?to=<address>" is the thief's
"/ethereum", "/solana" and "/tron" are web apps for wallets of these chains, "/hostile/ethereum" and so on are hostile ones,
and "/stranger/" is a published one for Ethereum. They ask the practice node of their chain, or the one that "#node=<address>"
names. This is the same site without https, which may not connect to a wallet:
  ${site.page('/ethereum', 'shop.localhost')}
Type "slow" or "silent" to see what the app makes of such a site. Enter alone mends it, Ctrl-C ends it.`);
  for await (const line of createInterface({ input: process.stdin })) {
    // Both fields are set anew by each line, which is why Enter alone mends the site. "slow
    // silent" sets both, and the answer then speaks of the silence only.
    site.delayMs = line.includes('slow') ? 3_000 : 0;
    site.isSilent = line.includes('silent');
    console.info(
      site.isSilent ? 'It answers nobody.' : site.delayMs ? 'It answers after 3 seconds.' : 'It is well.',
    );
  }
}
