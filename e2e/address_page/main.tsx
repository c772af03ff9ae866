import { createRoot } from 'react-dom/client';
import '#/app.css';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { AddressLine } from '#/design_system/address/address_line';
import { FullAddress } from '#/design_system/address/full_address';
import { QrHeroCard } from '#/design_system/address/qr_hero_card';
import { showFullscreenQr } from '#/design_system/address/show_fullscreen_qr';
import { startTheme } from '#/design_system/theme/start_theme';
import { ScanAddressPage } from '#/features/scanner/presentation/scan_address_page';
import { WebCamera } from '#/platform/camera/web_camera';
import { WebImagePicker } from '#/platform/camera/web_image_picker';
import { type Device, deviceToken } from '#/platform/device';
import { FakeScreenControl } from '#/platform/screen/fake_screen_control';
import { WebViewMetrics } from '#/platform/view_metrics/web_view_metrics';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { SnackBarHost } from '#/toolkit/overlays/snack_bar_host';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';

const screen = new FakeScreenControl();
const device: Partial<Device> = {
  camera: new WebCamera(),
  imagePicker: new WebImagePicker(),
  screen,
  viewMetrics: new WebViewMetrics(),
};
const snackBars = new SnackBars();
sl.registerSingleton(deviceToken, device as Device);
sl.registerSingleton(snackBarsToken, snackBars);

const address = 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
const logo = <span style={{ width: 48, height: 48, background: '#0ac18e', borderRadius: '50%' }} />;

/** What the tests read. */
const seen = {
  address,
  messages: new Set<unknown>(),
  result: undefined as ScanResult | null | undefined,
  brightness: () => screen.brightness,
};
snackBars.addListener(() => snackBars.current && seen.messages.add(snackBars.current));

async function scan(): Promise<void> {
  seen.result = undefined;
  seen.result = await router.pushPage<ScanResult>(
    'scanAddress',
    () => <ScanAddressPage allowWalletConnect={false} privatePayHint />,
    slideUpStyle,
  );
}

function Home() {
  return (
    <main style={{ display: 'grid', gap: 20, justifyItems: 'start', padding: 20 }}>
      <button
        type="button"
        data-hero="receive-qr"
        data-key="enlarge"
        onClick={() =>
          void showFullscreenQr(router, { data: address, heroTag: 'receive-qr', centerLogo: logo })
        }
      >
        <QrHeroCard data={address} size={200} centerLogo={logo} />
      </button>
      <button type="button" className="filled-button" data-key="scan" onClick={() => void scan()}>
        Scan
      </button>
      <div data-key="room">
        <AddressLine address={address} emphasisChars={6} viewKey="line" />
        <FullAddress address={address} accentWeight={700} viewKey="full" />
      </div>
    </main>
  );
}

const router = new Router({
  routes: [{ path: '/', name: 'home', build: () => <Home /> }],
  buildError: () => null,
});
router.go('/');

declare global {
  interface Window {
    seen: typeof seen;
  }
}
window.seen = seen;

startTheme();
const container = document.getElementById('app');
if (container) {
  createRoot(container).render(
    <RouterContext value={router}>
      <RootView>
        <SnackBarHost snackBars={snackBars} />
      </RootView>
    </RouterContext>,
  );
}
