import type { CDPSession } from 'playwright-core';
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { payAddress } from '../host/engines/zano/pay_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startFundedZano } from './driver/start_funded_zano';

/** How long a slow hand presses, and how soon it presses once more without wanting to. */
const pressMs = 200;
const pauseMs = 130;
const longestPauseMs = 400;
const slowestPressMs = 900;
/** What can be dragged is lifted then. */
const liftMs = 500;
/** What has just come can't be pressed for so long. */
const unreadMs = 600;

async function holdKey(app: App, session: CDPSession, key: string, forMs = slowestPressMs): Promise<void> {
  await app.key(key).tap({ trial: true }); // Waits until it can be reached.
  const { x, y, width, height } = (await app.key(key).boundingBox()) ?? expect.fail(key);
  // Only a touch that comes from the mouse can be held for the browser's menu, until there is another one.
  await session.send('Emulation.setEmitTouchEventsForMouse', { enabled: true, configuration: 'desktop' });
  const place = { x: x + width / 2, y: y + height / 2, button: 'left', clickCount: 1 } as const;
  // Neither is ever answered.
  void session.send('Input.dispatchMouseEvent', { ...place, type: 'mousePressed' }).catch(() => {});
  await app.page.waitForTimeout(forMs);
  void session.send('Input.dispatchMouseEvent', { ...place, type: 'mouseReleased' }).catch(() => {});
}

test('a slow finger that taps twice opens one page and turns a switch once', async () => {
  const app = await startApp({ network: 'none', wallets: ['bitcoin'] });
  const { page } = app;
  const session = await page.context().newCDPSession(page);
  /** Gives how long the pause was: a busy machine makes it longer. */
  const tapTwice = async (key: string, betweenMs = pauseMs) => {
    await app.key(key).tap({ trial: true }); // Waits until it can be reached.
    const { x, y, width, height } = (await app.key(key).boundingBox()) ?? expect.fail(key);
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    let [released, paused] = [0, 0];
    for (const pause of [betweenMs, 0]) {
      await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
      paused = performance.now() - released;
      await page.waitForTimeout(pressMs);
      released = performance.now();
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      await page.waitForTimeout(pause);
    }
    await app.overflow();
    return paused;
  };
  await app.enterPin(readyPin);
  // A finger that shakes hits the eye where it reaches over the amount.
  await app.key('home_toggle_amounts').tap({ position: { x: 22, y: 40 } });
  // In its place lies the code, which a tap enlarges.
  for (const pause of [pauseMs, longestPauseMs]) {
    while ((await tapTwice('home_receive', pause)) > unreadMs) {
      await app.back(); // The second tap was one of its own, and has enlarged the code.
      await app.back();
    }
    expect(await page.locator('[data-route=receive]:not([inert])').count()).toBe(1);
    await app.back();
  }

  await app.key('home_header_settings').tap();
  expect(await app.key('settings_haptics').getAttribute('aria-checked')).toBe('true');
  await tapTwice('settings_haptics');
  expect(await app.key('settings_haptics').getAttribute('aria-checked')).toBe('false');

  // Steps of one page are no different.
  await app.key('settings_view_seed').tap();
  await app.enterPin(readyPin);
  await tapTwice('seed_view_confirm');
  expect(await app.key('seed_view_confirm').isChecked()).toBe(true);
  await tapTwice('seed_view_reveal');
  expect(await app.key('seed_view_reveal_phrase').count()).toBe(1);
  await tapTwice('app_bar_back');
  expect(await page.locator('[data-route=settings]:not([inert])').count()).toBe(1);

  // Outside of a sheet a tap closes it.
  await app.key('settings_contacts').tap();
  await tapTwice('contacts_add', longestPauseMs);
  expect(await app.key('contact_save').count()).toBe(1);
  // While somebody writes there, it only ends that.
  await app.key('contact_name_field').tap();
  await page.keyboard.type('Ann');
  await tapTwice('modal_barrier', longestPauseMs);
  expect(await app.key('contact_name_field').inputValue()).toBe('Ann');
});

test('a press counts though it lasts for nearly a second, or another finger rests on the screen', async () => {
  const app = await startApp({ network: 'none', wallets: ['bitcoin'] });
  const { page } = app;
  const session = await page.context().newCDPSession(page);
  const hold = (key: string, forMs?: number) => holdKey(app, session, key, forMs);
  const tapBesideOther = async (key: string) => {
    const { x, y, width, height } = (await app.key(key).boundingBox()) ?? expect.fail(key);
    const resting = { x: 20, y: 20, id: 1 };
    const tapping = { x: x + width / 2, y: y + height / 2, id: 2 };
    const touch = (type: 'touchStart' | 'touchEnd', touchPoints: (typeof resting)[]) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints });
    await touch('touchStart', [resting]);
    await touch('touchStart', [resting, tapping]);
    await page.waitForTimeout(pressMs);
    await touch('touchEnd', [tapping]);
    await page.waitForTimeout(slowestPressMs);
    await touch('touchEnd', []);
  };
  await app.enterPin(readyPin);
  await hold('home_header_settings');
  await hold('settings_haptics');
  await expect.poll(() => app.key('settings_haptics').getAttribute('aria-checked')).toBe('false');
  // Beside all buttons.
  await hold('settings_wallet_name');
  expect(await page.evaluate(() => `${getSelection()}`)).toBe('');

  // What opens is what was pressed, though another row has taken its place by the end.
  for (const pressMs of [slowestPressMs, liftMs - 200]) {
    await page.evaluate(() => {
      const row = document.querySelector<HTMLElement>('[data-key=settings_contacts]');
      const push = () => row?.parentElement?.style.setProperty('padding-top', `${row.offsetHeight}px`);
      row?.parentElement?.style.removeProperty('padding-top');
      row?.addEventListener('pointerdown', () => setTimeout(push, 100), { once: true });
    });
    await hold('settings_contacts', pressMs);
    await app.key('contacts_add').tap({ trial: true });
    if (pressMs === slowestPressMs) {
      await app.back();
    }
  }
  // The on-screen keyboard would go with the focus of the text field, and the sheet from below the finger.
  await hold('contacts_add');
  await app.key('contact_name_field').tap({ trial: true });
  await tapBesideOther('contact_name_field');
  await page.keyboard.type('Ann');
  expect(await app.key('contact_name_field').inputValue()).toBe('Ann');
  await page.evaluate(() => {
    const { style } = document.documentElement;
    style.setProperty('--keyboard-height', '300px');
    addEventListener('focusout', () => style.removeProperty('--keyboard-height'), { once: true });
  });
  await hold('contact_save');
  await app.shows('contact_status', /./);
  await app.back();
  await app.overflow();
  await backToHome(app);

  // Cards that can be lifted, too: those of a hand that is known to be slow stay where they are.
  const lifts = await page.evaluateHandle(() => {
    const seen = { any: false };
    const look = () => {
      seen.any ||= document.querySelector('[data-lifted]') !== null;
    };
    new MutationObserver(look).observe(document.body, { subtree: true, attributeFilter: ['data-lifted'] });
    return seen;
  });
  await hold('floating_tab_1');
  // Nothing has moved below the finger yet.
  await hold('chain_row_solana', liftMs - 80);
  await app.text('No Solana wallets yet').waitFor();
  await app.back();
  await hold('chain_row_bitcoin');
  await app.key('wallet_row_active').waitFor({ state: 'hidden' });
  await hold('chain_row_ethereum');
  await app.key('wallets_create').tap({ trial: true });
  expect(await lifts.jsonValue()).toEqual({ any: false });

  await tapBesideOther('wallets_create');
  await page.locator('[data-route]:not([inert]) [data-key=wallets_create]').waitFor({ state: 'detached' });
});

test('presses that go on or began before the review could be read send nothing, however late they end', async () => {
  const { app, address } = await startFundedZano();
  const { page } = app;
  await fundAddress(app.dataFolder, address, '10', 'tdUSD');
  const session = await page.context().newCDPSession(page);
  await app.key('home_send').tap();
  await enterPayee(app, walletKeysOf(new Uint8Array(32).fill(7)).address);
  for (const key of ['keypad_3', 'keypad_2', 'keypad_del']) {
    await holdKey(app, session, key); // A quicker hand clears the amount so.
  }
  await app.shows('send_amount_figure', /^3\s/);
  // Who types while the keypad still glides aims at where a key will lie.
  for (const pressMs of [slowestPressMs, liftMs - 200]) {
    await page.evaluate(() => {
      const key = document.querySelector<HTMLElement>('[data-key=keypad_4]');
      const keypad = key?.parentElement;
      keypad?.style.setProperty('translate', `${key?.offsetWidth}px`);
      const arrive = () => setTimeout(() => keypad?.style.removeProperty('translate'), 100);
      key?.addEventListener('pointerdown', arrive, { once: true });
    });
    await holdKey(app, session, 'keypad_4', pressMs);
    await app.shows('send_amount_figure', /^35\s/);
    await holdKey(app, session, 'keypad_del');
    await app.shows('send_amount_figure', /^3\s/);
  }
  await session.send('Emulation.setEmitTouchEventsForMouse', { enabled: false });
  const touchAt = async (key: string) => {
    const { x, y, width, height } = (await app.key(key).boundingBox()) ?? expect.fail(key);
    return [{ x: x + width / 2, y: y + height / 2 }];
  };
  // An impatient finger goes on where the next button comes. The busy phone hears of each tap later than of the one before.
  const review = await touchAt('send_review');
  const begun = Date.now();
  for (let tap = 0; tap < 7; tap += 1) {
    const timestamp = (begun + tap * pressMs) / 1_000;
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: review, timestamp });
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    await page.waitForTimeout(unreadMs);
  }
  await app.shows('send_confirm', 'Confirm & send');
  const confirm = app.key('send_confirm').and(page.locator(':enabled'));
  // As if it had only just come, and for longer: so that the press begins in time on any machine.
  await confirm.evaluate((button) => {
    button.style.animation = 'none';
    button.getBoundingClientRect();
    button.style.animation = '';
    button.style.setProperty('animation-duration', '4s', 'important');
  });
  await session.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: await touchAt('send_confirm'),
  });
  await confirm.evaluate((button) => Promise.all(button.getAnimations().map(({ finished }) => finished)));
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.waitForTimeout(pauseMs);
  await app.shows('send_confirm', 'Confirm & send');
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
});

test('what opens by itself waits for a pause, and takes no tap that was meant for the page', async () => {
  const { app, address } = await startFundedZano();
  const { page } = app;
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd') =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchStart' ? [{ x: 180, y: 60 }] : [],
    });
  await app.key('home_header_settings').tap();
  await app.key('settings_haptics').waitFor();
  await app.overflow();
  // The sheet covers all that somebody may be about to press.
  await page.evaluate(() => {
    const seen = new MutationObserver(() => {
      if (document.querySelector('[data-key=modal_barrier]')) {
        seen.disconnect();
        document.body.dataset.tookTap = `${document.elementFromPoint(60, 300)?.closest('[data-route]') != null}`;
      }
    });
    seen.observe(document.body, { subtree: true, childList: true });
  });
  const sound = page.waitForRequest(/\/sounds\/received\.mp3$/);
  await touch('touchStart');
  await payAddress(app.dataFolder, { address, amount: '1', ticker: 'ZANO', comment: '' });
  await app.advanceClock(15_000);
  await sound;
  await page.waitForTimeout(longestPauseMs * 2);
  expect(await app.key('incoming_payment_done').count()).toBe(0);
  await touch('touchEnd');
  await expect.poll(() => page.evaluate(() => document.body.dataset.tookTap)).toBe('false');
});
