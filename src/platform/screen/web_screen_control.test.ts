// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { WebScreenControl } from './web_screen_control';

test('the screen stays on again after the app was out of sight, until it is switched off', async () => {
  const held = new Set<object>();
  vi.stubGlobal('navigator', {
    wakeLock: {
      request: async () => {
        const lock = { release: async () => void held.delete(lock) };
        held.add(lock);
        return lock;
      },
    },
  });
  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const show = async (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    if (state === 'hidden') {
      held.clear();
    }
    document.dispatchEvent(new Event('visibilitychange'));
    await new Promise((resolve) => setTimeout(resolve));
  };
  const screen = new WebScreenControl();
  await screen.setKeepAwake(true);
  await show('hidden');
  await show('visible');
  expect(held.size).toBe(1);

  // Switched off while the browser is still being asked.
  const on = screen.setKeepAwake(true);
  await Promise.all([on, screen.setKeepAwake(false)]);
  expect(held.size).toBe(0);
  await show('hidden');
  await show('visible');
  expect(held.size).toBe(0);
});
