import { vi } from 'vitest';
import type { App } from './app';

/** Types whom a payment is for. A sheet that announces another payment can take the field away in the middle of it. */
export async function enterPayee(app: App, payee: string): Promise<void> {
  const field = app.key('send_destination');
  const enter = async () => {
    if (!(await field.isVisible())) {
      await app.key('send_recipient_row').tap();
    }
    await field.fill(payee, { timeout: 2_000 });
  };
  await vi.waitFor(enter, { timeout: 30_000 });
  await app.page.keyboard.press('Enter');
}
