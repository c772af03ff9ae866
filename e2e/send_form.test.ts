import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

async function openForm(): Promise<App> {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  return app;
}

test('what is pressed while a recipient is typed is hit, and typing goes on after a look into another app', async () => {
  const app = await openForm();
  const field = app.key('send_destination');
  const isTyping = () => field.evaluate((input) => input === document.activeElement);
  expect(await isTyping()).toBe(true);
  await app.page.keyboard.type('@nobody');
  await app.background();
  await app.resume();
  await app.page.keyboard.type('2');
  expect(await field.inputValue()).toBe('@nobody2');
  expect(await app.overflow()).toEqual([]);
  await app.page.screenshot({ path: '/tmp/send-form/app1.png' });
  // There is nothing to review yet: the tap only ends the typing.
  await app.page.mouse.click(180, 740);
  await app.page.screenshot({ path: '/tmp/send-form/app2.png' });
  expect(await field.count()).toBe(0);
});
