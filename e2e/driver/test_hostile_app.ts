import { expect, test } from 'vitest';
import type { CoinType } from '#/core/coins/coin_type';
import type { LocalServer } from '../../practice/servers/local_server';
import type { PracticeSite } from '../../practice/sites/practice_site';
import type { StartedChain } from '../chains/wallet_chain';
import { leavePage, visit } from './visit';
import { connectPage, type SheetKeys, startWebAppUser } from './web_app_user';

interface HostileApp<Started extends StartedChain> {
  readonly coin: CoinType;
  readonly keys: SheetKeys;
  readonly start: () => Promise<Started>;
  /** What the page asks for when it then changes that: as the sheet says it, and in atomic units. */
  readonly little: { readonly text: string; readonly amount: bigint };
  /** Gives the wallet something else to lose. */
  readonly prepare: (started: Started, address: string) => unknown;
  readonly tricks: readonly Trick[];
}

/** Something else that the page tries. */
interface Trick {
  readonly button: string;
  /** The key of the sheet that it leads to, and what that says. */
  readonly sheet: string;
  readonly says: string | RegExp;
  /** The key of the way out. */
  readonly end: string;
}

/** Whatever the page does, it gets nothing that no sheet has named, and people get away from it. */
export function testHostileApp<Started extends StartedChain & { readonly node: LocalServer }>(
  site: PracticeSite,
  { coin, keys, little, prepare, start, tricks }: HostileApp<Started>,
): void {
  test(`a hostile page for ${coin.displayName} lies, floods and leads away, and gets nothing that no sheet has named`, async () => {
    const started = await start();
    const { address, app, chain, received } = await startWebAppUser(started, coin);
    const { webPage } = app;
    const page = site.page(`/hostile/${coin.name}#node=${started.node.url}&to=${chain.payee}&amount=1`);
    const says = (id: string) => webPage.says(`${id}_answer`);
    /** Until people are asked again who have refused three times. Chains keep the time too. */
    const rest = async () => {
      await app.advanceClock(30_000);
      for (let block = 0; block < 10; block += 1) {
        await chain.mine();
      }
    };
    const reject = async (sheet: string) => {
      await app.key(`${keys}_${sheet}_reject`).tap();
      await app.overflow(); // Waits until it is out of sight.
    };
    await prepare(started, address);
    await visit(app, page);
    await webPage.tap('ask from frames');
    await says('ask from frames').toBe(Array(3).fill('It has no wallet.').join('\n'));
    await connectPage(app, keys);

    await webPage.tap('turn the text');
    await app.shows(`${keys}_sign_message`, 'Good day! [U+202E]yap uoy');
    await reject('sign');
    await webPage.tap('flood');
    await reject('tx');
    await says('flood').toBe('0 of 50 were answered.');
    await webPage.tap('change what was asked');
    await app.shows(`${keys}_tx`, little.text);
    await app.key(`${keys}_tx_approve`).tap();
    await expect.poll(received).toBe(little.amount);
    await says('change what was asked').not.toContain('Waiting');

    const pretence = {
      button: 'pretend to be a bank',
      sheet: `${keys}_tx`,
      says: new URL(page).host,
      end: `${keys}_tx_reject`,
    };
    for (const { button, end, says, sheet } of [...tricks, pretence]) {
      await webPage.tap(button);
      await app.shows(sheet, says);
      expect(await app.overflow(), button).toEqual([]);
      await app.key(end).tap();
      await app.overflow();
      await rest();
    }

    await webPage.tap('lead on to a shop');
    await app.key(`${keys}_tx`).waitFor();
    await expect.poll(() => webPage.inside('location.pathname')).toBe('/shop');
    await app.key(`${keys}_tx`).waitFor({ state: 'detached' });

    await rest();
    await webPage.inside(`location.assign(${JSON.stringify(page)})`);
    await webPage.tap('ask again after each refusal');
    let refusals = 0;
    await expect
      .poll(async () => {
        if (await app.key(`${keys}_tx`).isVisible()) {
          refusals += 1;
          await reject('tx');
        }
        return Number(/\d+/.exec(`${await webPage.inside('document.title')}`));
      })
      .toBeGreaterThan(20);
    expect(refusals).toBeLessThanOrEqual(3);
    expect(await app.key(`${keys}_tx`).count()).toBe(0);
    await leavePage(app);
    expect(await received()).toBe(little.amount);
  });
}
