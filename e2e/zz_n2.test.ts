import { test } from 'vitest';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
test('time', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.key('home_header_settings').waitFor();
  await app.page.waitForTimeout(2000);
  const open = (tap: string, wait: string) => app.page.evaluate(async ([tap, wait]) => {
    const start = performance.now();
    document.querySelector<HTMLElement>(`[data-key=${tap}]`)?.click();
    while (!document.querySelector(`[data-key=${wait}]`)) await new Promise((r) => requestAnimationFrame(r));
    return performance.now() - start;
  }, [tap, wait] as const);
  console.log('settings', await open('home_header_settings', 'settings_wallet_name'));
  await app.page.waitForTimeout(700);
  await app.page.screenshot({ path: '/tmp/n2/settings.png' });
  console.log('duress', await open('settings_duress', 'pin_key_1').catch(String));
  await app.page.waitForTimeout(700);
  await app.page.screenshot({ path: '/tmp/n2/duress.png' });
});
