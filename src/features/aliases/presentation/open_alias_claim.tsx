import { valueOr } from '#/core/error/result';
import { getReceiveAddressToken } from '#/core/wallet_data/get_receive_address';
import { AliasMessages } from '#/l10n/alias_messages';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import type { Router } from '#/toolkit/navigation/router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { type AliasController, aliasControllerToken } from './alias_controller';

/**
 * Shows the aliases of the open wallet, or leads through the claim of one. Resolves when the page is closed. A screen
 * that has a controller gives it, and learns from it what became of the claim.
 */
export async function openAliasClaim(router: Router, given: AliasController | null = null): Promise<void> {
  const controller = given ?? sl.get(aliasControllerToken);
  try {
    const screen = router.routes.at(-1);
    const address = valueOr(await sl.get(getReceiveAddressToken).call(), '');
    if (screen !== router.routes.at(-1)) {
      return;
    }
    if (address === '') {
      sl.get(snackBarsToken).replace(AliasMessages.noAddress);
      return;
    }
    await router.pushPage(
      'aliases',
      async () => {
        const { AliasClaimPage } = await import('./alias_claim_page');
        return <AliasClaimPage controller={controller} address={address} />;
      },
      slideUpStyle,
    );
    controller.done();
  } finally {
    if (!given) {
      controller.close();
    }
  }
}
