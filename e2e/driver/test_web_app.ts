import { expect, test } from 'vitest';
import type { CoinType } from '#/core/coins/coin_type';
import type { LocalServer } from '../../practice/servers/local_server';
import type { PracticeSite } from '../../practice/sites/practice_site';
import type { StartedChain } from '../chains/wallet_chain';
import { backToHome } from './back_to_home';
import { leavePage, visit } from './visit';
import { comeBackTo, type SheetKeys, startWebAppUser } from './web_app_user';

interface WebAppOfChain {
  readonly coin: CoinType;
  readonly keys: SheetKeys;
  readonly start: () => Promise<StartedChain & { readonly node: LocalServer }>;
  /** The button of the page that has itself paid. */
  readonly payment: string;
}

/** The same walk on each chain, with the libraries that its web apps use. */
export function testWebApp(site: PracticeSite, { coin, keys, payment, start }: WebAppOfChain): void {
  const { displayName, name, ticker } = coin;

  test(`a web app of ${displayName} connects, has a message signed and is paid; it knows the wallet until it is disconnected`, async () => {
    const started = await start();
    const { address, app, chain, received } = await startWebAppUser(started, coin);
    const page = site.page(`/${name}#node=${started.node.url}&to=${chain.payee}`);
    const says = (id: string) => app.webPage.says(`${id}_answer`);
    await visit(app, page.replace('localhost', 'shop.localhost'));
    await app.webPage.tap('connect');
    await says('connect').toContain('Only HTTPS origins can connect');
    await leavePage(app);

    await visit(app, page);
    await app.webPage.tap('connect');
    await app.key(`${keys}_connect`).waitFor();
    expect(await app.overflow()).toEqual([]);
    await app.key(`${keys}_connect_approve`).tap();
    await app.webPage.says('account').toMatch(new RegExp(`^Connected as ${address}$`, 'i'));

    await app.webPage.tap('signMessage');
    await app.shows(`${keys}_sign_message`, 'I was here.');
    expect(await app.overflow()).toEqual([]);
    await app.key(`${keys}_sign_approve`).tap();
    await says('signMessage').toMatch(new RegExp(`^Signed by ${address}$`, 'i'));

    await chain.mine(); // A transaction of TRON expires a minute after the latest block.
    await app.webPage.tap(payment);
    await app.shows(`${keys}_tx`, `0.1 ${ticker}`);
    expect(await app.overflow()).toEqual([]);
    await app.key(`${keys}_tx_approve`).tap();
    await expect.poll(received).toBe(10n ** BigInt(coin.decimals) / 10n);
    await says(payment).toMatch(/^\w{64}/);

    await leavePage(app);
    await app.key('floating_tab_0').tap();
    await app.key('home_view_all').tap();
    const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
    await rows.filter({ hasText: `-0.1 ${ticker}` }).waitFor();
    await app.stop();

    await comeBackTo(app, page);
    await app.webPage.says('account').toMatch(new RegExp(`^Connected as ${address}$`, 'i'));
    await leavePage(app);
    await app.key('floating_tab_0').tap();
    await app.key('home_header_settings').tap();
    await app.key('settings_connected_sites').tap();
    await app.page.getByRole('button', { name: 'Disconnect' }).tap();
    await app.text('No connected sites').waitFor();
    await backToHome(app);
    await app.key('floating_tab_2').tap();
    await app.key('browser_resume_tabs').tap();
    await app.webPage.says('account').toBe('Nobody is connected.');
    await app.webPage.tap('connect');
    await app.key(`${keys}_connect_deny`).tap();
    await says('connect').toContain('Refused');
  });
}
