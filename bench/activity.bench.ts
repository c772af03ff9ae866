import type { Page } from 'playwright-core';
import { CoinType } from '#/core/coins/coin_type';
import { transferToJson } from '#/core/wallet/transfer_json';
import { sampleTransfers } from '#/features/history/testing/sample_activity';
import type { Bench } from './bench';
import { costOfScrolling } from './cost_of_scrolling';
import { median } from './median';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';
import { withPage } from './with_page';

const pin = '135790';

export default [
  {
    name: 'Tap on "Activity" to its saved rows',
    unit: 'ms',
    allowed: 150,
    run: timeSavedRows,
  },
  {
    name: 'Key in the search of 5,000 transfers, drawn',
    unit: 'ms',
    allowed: 30,
    run: () => withLongHistory((page) => page.evaluate(timeKeys).then(median)),
  },
  {
    name: 'Script and layout for a frame of that list',
    unit: 'ms',
    allowed: 8,
    run: () => withLongHistory(costOfScrolling),
  },
] satisfies Bench[];

function withLongHistory<T>(measure: (page: Page) => Promise<T>): Promise<T> {
  return withPage('activity_page', async (page) => {
    await page.getByTestId('history_search').waitFor();
    await page.evaluate(() => document.fonts.ready);
    return measure(page);
  });
}

/** Runs in the page. From each key to the end of the frame that shows what it found. */
async function timeKeys(): Promise<number[]> {
  document.querySelector<HTMLInputElement>('[data-key="history_search"]')?.focus();
  const { port1, port2 } = new MessageChannel();
  const times: number[] = [];
  for (const key of 'contact 49') {
    const begin = performance.now();
    document.execCommand('insertText', false, key);
    await new Promise(requestAnimationFrame);
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    times.push(performance.now() - begin);
  }
  return times;
}

/** The engine takes its time, so that no fresh rows come in between. */
function timeSavedRows(): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key('chain_row_zano').tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app.key('home_total_balance').waitFor();

    const { preferences } = await app.openBridge();
    const registry = (await preferences.load()).get('wallet_registry_v1');
    const [{ id }] = JSON.parse(`${registry?.value}`);
    const rows = sampleTransfers(CoinType.zano).map(transferToJson);
    await preferences.write(`wallet_snapshot_transfers_${id}`, {
      kind: 'string',
      value: JSON.stringify(rows),
    });
    await app.reload();
    await app.configureEngine('zano', { delays: { get_recent_txs_and_info3: 3_000 } });
    await app.enterPin(pin);
    await app.key('home_sync_chip').filter({ hasText: 'Synced' }).waitFor();
    const time = app.page.evaluate(timeLastTapTo, '[data-route="history"] [data-key^="tx_row_"]');
    await app.key('home_view_all').tap();
    return time;
  });
}
