/*
 * Opens a sheet with the tokens a payee on Ethereum can get and resolves with the one picked. The
 * tapped payout travels through onPick into route.close, which makes it the result of the promise.
 * The caller has to deal with null, and with having gone from view while the sheet was open.
 */
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AssetOption } from '#/design_system/assets/asset_option';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { PrivatePayPayout } from '../../domain/private_pay_payout';
import styles from './show_private_pay_token_sheet.module.css';

/**
 * Given to the logo and to the row around it, which have to agree on the size.
 */
const logoSize = 38;

/** Lets the user say what the payee is to get. Null: nothing was chosen. */
export function showPrivatePayTokenSheet(
  router: Router,
  chosen: PrivatePayPayout | null,
): Promise<PrivatePayPayout | null> {
  // The height is capped by a share, not by pixels: 0.72 of what the sheet measures against.
  return showSheet<PrivatePayPayout>(
    router,
    (route) => <PrivatePayTokens chosen={chosen} onPick={(payout) => route.close(payout)} />,
    { label: PrivatePayMessages.chooseToken, transparent: true, maxHeight: 0.72 },
  );
}

interface PrivatePayTokensProps {
  /**
   * Only marks a row. It is compared by key, so another object for the same payout is still
   * marked, and null marks none.
   */
  readonly chosen: PrivatePayPayout | null;
  readonly onPick: (payout: PrivatePayPayout) => void;
}

export function PrivatePayTokens({ chosen, onPick }: PrivatePayTokensProps) {
  // The list is the fixed PrivatePayPayout.onEthereum, not one drawn from a target, so the sheet
  // suits only payees whose token is open. Each row formats its asset for the shared option, but
  // hands the payout itself to onPick.
  return (
    <SendSheetShell title={PrivatePayMessages.chooseToken} subtitle={PrivatePayMessages.chooseTokenSubtitle}>
      <div className={styles.list}>
        {PrivatePayPayout.onEthereum.map((payout) => (
          <AssetOption
            key={payout.key}
            asset={swapFormattingAsset(payout.asset)}
            logo={<SwapAssetLogo asset={payout.asset} size={logoSize} />}
            logoSize={logoSize}
            isSelected={payout.key === chosen?.key}
            viewKey={`private_pay_token_${payout.key}`}
            onTap={() => onPick(payout)}
          >
            <span className={styles.network}>{payout.network.displayName}</span>
          </AssetOption>
        ))}
      </div>
    </SendSheetShell>
  );
}
