import { AssetRegistry } from '#/core/assets/asset_registry';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { type DappRequester, unknownHolding } from '../../frame/dapp_approval_request';
import { TokenAmount } from './token_amount';

interface HeldRowProps {
  /** Null: it needn't be said, or nobody can tell. */
  readonly held?: bigint | null;
  readonly decimals: number | null;
  readonly ticker: string | null;
  readonly viewKey: string;
}

/**
 * People take a token that the app doesn't know for one that they don't have. Of nothing it says nothing: it may be a deposit or
 * a loan, by which much can leave.
 */
export function HeldRow({ held = null, decimals, ticker, viewKey }: HeldRowProps) {
  return (
    held !== null &&
    held > unknownHolding && (
      <SendInfoRow label={AccountDappMessages.held} isEmphasized viewKey={viewKey}>
        <TokenAmount amount={held} decimals={decimals} ticker={ticker} />
      </SendInfoRow>
    )
  );
}

/** What there is of a token that the app doesn't know. Null for others, and where nobody can tell. */
export function heldOf(assetId: string, holdings: DappRequester['holdings']): bigint | null {
  return AssetRegistry.verifiedAsset(assetId) ? null : (holdings?.get(assetId) ?? null);
}
