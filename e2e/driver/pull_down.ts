import type { App } from './app';

/** A finger pulls the screen down until it is read anew. */
export async function pullDown({ page }: Pick<App, 'page'>): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 180, y: 300 });
  for (let y = 310; y <= 450; y += 20) {
    await touch('touchMove', { x: 180, y });
  }
  await touch('touchEnd');
  await session.detach();
}
