// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { ImageCache, imageCacheToken } from '#/core/images/image_cache';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakeHttp } from '#/platform/http/fake_http';
import { sl } from '#/toolkit/locator';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { AssetDropdownPicker } from './asset_dropdown_picker';
import { AssetLogo } from './asset_logo';

const zano = nativeAsset(CoinType.zano);
const monero = nativeAsset(CoinType.monero);
/**
 * The contract decides what the fake network answers: "known" leads to a picture, "other" to a
 * 404, and null to no request.
 */
const token = (ticker: string, contract: string | null) =>
  new Asset({ id: ticker, ticker, name: ticker, decimals: 6, chain: 'solana', network: 'mainnet', contract });

// Each test gets an empty cache, so no picture loaded by one can turn up in another.
beforeEach(() => {
  const http = new FakeHttp(({ url }) =>
    url.includes('known') ? { headers: { 'content-type': 'image/png' } } : { status: 404 },
  ).clients;
  sl.registerSingleton(imageCacheToken, new ImageCache({ http, files: new FakeFileSystem(Date.now) }));
});
// Unmounting comes first, while the components can still find what they need in the locator.
afterEach(() => {
  cleanup();
  sl.reset();
});

test('a logo gives way to the first letter wherever there is no picture', async () => {
  const { container, rerender } = render(<AssetLogo asset={zano} size={36} />);
  const picture = () => container.querySelector('img');
  expect(picture()?.getAttribute('src')).toBe('/logos/zano.svg');
  // Fired by hand, in place of a shipped picture that fails to load. The letter then replaces the
  // image.
  fireEvent.error(picture() as Element);
  expect(container.textContent).toBe('Z');

  // The accent is a code point of its own. Taking only the first one would leave a bare "e".
  rerender(<AssetLogo asset={token('e\u0301toile', null)} size={36} />);
  expect(container.textContent).toBe('e\u0301');

  rerender(<AssetLogo asset={token('JUP', 'known')} size={36} />);
  // The letter has to be checked before the wait: it stands there only until the load ends and the
  // image gets its blob address.
  expect(container.textContent).toBe('J');
  await vi.waitFor(() => expect(picture()?.getAttribute('src')).toMatch(/^blob:/));

  rerender(<AssetLogo asset={token('WIF', 'other')} size={36} />);
  // Lets the failed load settle. Without it the check would pass merely because nothing had
  // arrived yet.
  await act(async () => {});
  expect([container.textContent, picture()]).toEqual(['W', null]);
});

test('the menu tells what was chosen, the old asset too, and goes with its picker', async () => {
  const router = new Router({
    routes: [{ path: '/', name: 'receive', build: () => null }],
    buildError: () => null,
  });
  router.go('/');
  const onChanged = vi.fn();
  // The picker and the `RootView` that draws the router's pages are siblings, so the picker can be
  // taken away while its menu is open.
  const draw = (hasPicker: boolean) => (
    <RouterContext value={router}>
      {hasPicker && <AssetDropdownPicker assets={[zano, monero]} selected={zano} onChanged={onChanged} />}
      <RootView />
    </RouterContext>
  );
  const { rerender } = render(draw(true));
  const open = () => fireEvent.click(screen.getByRole('button', { expanded: false }));

  // Zano stays selected throughout, because the picker's owner here ignores `onChanged`. Choosing
  // it again must be told all the same.
  for (const asset of [monero, zano]) {
    open();
    const item = await vi.waitFor(() =>
      screen.getByRole('menuitemradio', { name: new RegExp(asset.ticker) }),
    );
    expect(item.getAttribute('aria-checked')).toBe(`${asset === zano}`);
    await act(async () => fireEvent.click(item));
    // Only the first page is left, so the choice has closed the menu.
    expect(router.routes).toHaveLength(1);
    expect(onChanged).toHaveBeenLastCalledWith(asset);
  }

  open();
  expect(router.routes).toHaveLength(2);
  // The picker goes while its menu is open. The menu's route must go with it, and that must not
  // count as a choice: the two calls are those from the loop.
  rerender(draw(false));
  expect(router.routes).toHaveLength(1);
  expect(onChanged).toHaveBeenCalledTimes(2);
});
