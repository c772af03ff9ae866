import type { Router } from '#/toolkit/navigation/router';
import { type FullscreenQr, FullscreenQrPage } from './fullscreen_qr_page';

/**
 * Enlarges a small code over the current screen, at full brightness. Resolves when it is closed.
 *
 *     <button data-hero="receive-qr" …><QrHeroCard … /></button>
 *     showFullscreenQr(router, { data, heroTag: 'receive-qr', centerLogo });
 */
export async function showFullscreenQr(router: Router, code: FullscreenQr): Promise<void> {
  await router.present({ kind: 'page', name: 'fullscreenQr', build: () => <FullscreenQrPage {...code} /> })
    .result;
}
