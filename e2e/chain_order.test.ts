import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/** What is held for less was only tapped, by a slow hand. */
const slowestTapMs = 1_600;

async function openChains(app: App): Promise<void> {
  await app.key('unlock_switch_wallet').tap();
  await app.key('wallet_row_active').waitFor();
}

const chains = (app: App) => app.page.locator('[data-key^=chain_row_]').allInnerTexts();

/** Holds the card's head until the card can be dragged, and leaves it where another one lies. */
async function dragChain(app: App, name: string, to: string): Promise<void> {
  const { mouse } = app.page;
  await app.key(`chain_row_${name}`).hover();
  await mouse.down();
  await app.page.locator('[data-lifted=held]').waitFor();
  const place = await app.key(`chain_row_${to}`).boundingBox();
  await mouse.move(180, (place?.y ?? 0) + (place?.height ?? 0) / 2, { steps: 10 });
  await app.page.waitForTimeout(100);
  await mouse.up();
  await app.page.locator('[data-lifted]').waitFor({ state: 'detached' });
}

test('a chain that is held can be dragged to another place, and stays there', async () => {
  const app = await startApp({ wallets: ['zano'] });
  await openChains(app);
  expect((await chains(app)).slice(0, 3)).toEqual(['Bitcoin', 'Ethereum', 'Solana']);
  // The card of the active wallet folds under the finger, and nothing of the press counts as a tap.
  await dragChain(app, 'bitcoin', 'solana');
  expect(await app.key('wallet_row_active').isVisible()).toBe(false);
  // A tap right after the drag opens it again.
  await app.page.locator('[data-key=chain_row_zano]').evaluate((row: HTMLElement) => row.click());
  await app.key('wallet_row_active').waitFor();
  expect((await chains(app)).slice(0, 3)).toEqual(['Ethereum', 'Solana', 'Bitcoin']);

  await app.reload();
  await openChains(app);
  expect((await chains(app)).slice(0, 3)).toEqual(['Ethereum', 'Solana', 'Bitcoin']);
});

test('who can’t drag moves a chain by a menu', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await openChains(app);
  await app.key('chain_row_solana').hover();
  await app.page.mouse.down();
  await app.page.locator('[data-lifted=held]').waitFor();
  // The list may have scrolled to the open wallet meanwhile.
  const held = await app.page.locator('[data-lifted] [data-key^=chain_row_]').innerText();
  await app.page.waitForTimeout(slowestTapMs);
  await app.page.mouse.up();
  await app.text('Move to the top').tap();
  await expect.poll(async () => (await chains(app))[0]).toBe(held);
});

test('the last chain opens above the tab bar', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.key('floating_tab_1').tap();
  await app.key('chain_row_zano').tap();
  await app.key('wallet_row_active').waitFor({ state: 'hidden' });
  await app.key('chain_row_zano').tap();
  const roomAboveTabs = async () => {
    const [card, tabs] = [
      await app.key('chain_manage_zano').boundingBox(),
      await app.key('floating_tab_1').boundingBox(),
    ];
    return card && tabs && tabs.y - (card.y + card.height);
  };
  await expect.poll(roomAboveTabs).toBeGreaterThan(0);
});
