import { expect, test } from 'vitest';
import { launchBrowser } from './browser';
import { takeTimeToLook } from './take_time_to_look';

test('a tap on what a tap has opened at the same place is no double tap', async () => {
  const browser = await launchBrowser();
  const page = await browser.newPage({ hasTouch: true });
  await page.setContent(`
    <main data-route="wallets"><button data-key="open">Open</button></main>
    <main data-route="restore" inert hidden><button data-key="type">Type</button></main>`);
  await page.evaluate(() => {
    const [wallets, restore] = document.querySelectorAll('main');
    addEventListener('click', ({ detail }) => {
      document.title += detail;
      wallets?.toggleAttribute('inert', true);
      wallets?.toggleAttribute('hidden', true);
      restore?.removeAttribute('inert');
      restore?.removeAttribute('hidden');
    });
  });
  takeTimeToLook(page);
  await page.getByTestId('open').tap();
  await page.getByTestId('type').tap();
  expect(await page.title()).toBe('11');
  await browser.close();
});
