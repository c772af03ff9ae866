// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { type ImageCache, imageCacheToken } from '#/core/images/image_cache';
import { sl } from '#/toolkit/locator';
import { BrowserBookmarkIcon } from './browser_bookmark_icon';

// The tree goes first, as the icon looks up the image cache in the locator whenever it renders.
afterEach(() => {
  cleanup();
  sl.reset();
});

test('an icon that would take gigabytes is never drawn, and the next one takes its place', async () => {
  // Handing back the address itself lets the test tell by `src` which icon is shown.
  const images: Pick<ImageCache, 'load' | 'loaded'> = { loaded: (url) => url, load: async (url) => url };
  sl.registerSingleton(imageCacheToken, images as ImageCache);
  const [iconUrl, faviconUrl] = ['https://thief.test/a.png', 'https://thief.test/favicon.ico'];
  const bookmark = { name: 'Shop', iconAsset: null, iconUrl, faviconUrl };
  const { container } = render(<BrowserBookmarkIcon bookmark={bookmark} />);
  const picture = () => container.querySelector('img');
  // The size is set before the event, because the handler reads it from the image when that has
  // loaded.
  const comeWith = (side: number) => {
    const image = picture() ?? expect.fail('no picture');
    Object.defineProperties(image, { naturalWidth: { value: side }, naturalHeight: { value: side } });
    fireEvent.load(image);
  };
  expect(picture()?.style.visibility).toBe('hidden');
  // 20,000 × 20,000 is 400,000,000 pixels, far above the limit of 4,096 × 4,096, or 16,777,216.
  comeWith(20_000);
  expect(picture()).toBeNull();
  // The next address goes through the promise of `load`, so its picture comes a little later.
  await vi.waitFor(() => expect(picture()?.src).toBe(faviconUrl));
  comeWith(64);
  expect(picture()?.style.visibility).toBe('visible');
});
