import { execSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('full', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano Wallet');
  await app.stop();
  const f = app.dataFolder;
  execSync(`cp -a ${f} ${f}-x && mount -t tmpfs -o size=2m,mode=0700 tmpfs ${f} && cp -a ${f}-x/. ${f}/ && rm ${f}/preferences.entries* && (dd if=/dev/zero of=${f}/fill bs=1k 2>/dev/null || true); df ${f}`);
  try {
    try {
      await app.start();
    } catch (error) {
      console.log(String(error));
    }
    const shot = async (n: string) => {
      await app.page.waitForTimeout(700);
      await app.page.screenshot({ path: `/tmp/repair/shots/full-${n}.png` });
    };
    await shot('p1');
    await app.key('storage_loss_read').tap();
    await shot('p1b');
    if (await app.key('storage_loss_read').count()) await app.key('storage_loss_read').tap();
    await app.enterPin(readyPin);
    await shot('p2');
    await app.advanceClock(30_000);
    await app.page.waitForTimeout(31_000);
    await app.enterPin(readyPin);
    await shot('p3');
    console.log(app.log.join('\n'));
    expect(await app.addressOf('Zano Wallet')).toBe(address);
  } finally {
    await app.stop();
    execSync(`umount -l ${f}; rm -rf ${f}-x`);
  }
}, 120_000);
