// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { WebClipboard } from './web_clipboard';

test('what was selected in the app and copied is taken back, and what lies there from elsewhere stays', async () => {
  const clipboard = new WebClipboard();
  const isLeft = async (text: string) => {
    await clipboard.takeBack();
    return (await navigator.clipboard.readText()) === text;
  };
  document.body.textContent = 'address';
  getSelection()?.selectAllChildren(document.body);
  await navigator.clipboard.writeText('address');
  document.dispatchEvent(new Event('copy'));
  await expect.poll(() => isLeft('address')).toBe(false);

  getSelection()?.removeAllRanges();
  await navigator.clipboard.writeText('elsewhere');
  document.dispatchEvent(new Event('copy'));
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(await isLeft('elsewhere')).toBe(true);
});

test.each([
  ['on the return', () => window.dispatchEvent(new Event('focus'))],
  ['by the next start', () => new WebClipboard()],
])('behind another window nobody may look, so it is taken back %s', async (_, comeBack) => {
  const clipboard = new WebClipboard();
  await clipboard.writeText('address');
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const read = vi
    .spyOn(navigator.clipboard, 'readText')
    .mockRejectedValue(new DOMException('Document is not focused.', 'NotAllowedError'));
  await clipboard.takeBack();
  hasFocus.mockRestore();
  read.mockRestore();
  expect(await navigator.clipboard.readText()).toBe('address');
  comeBack();
  await expect.poll(() => navigator.clipboard.readText()).toBe('');

  await clipboard.writeText('copied since');
  new WebClipboard();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(await navigator.clipboard.readText()).toBe('copied since');
});
