/*
 * Shows a refusal in the sheet frame, with the host that asked, the reason from solanaRefusalText
 * as a danger warning, and a single OK button. It keeps no state: the request brings the reason,
 * and onAnswer closes the sheet.
 */
import { BlockedIcon } from '#/design_system/icons/icons';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { SolanaRefusalNotice } from '../../../solana/solana_requests';
import { DappSheetFrame } from '../dapp_sheet_frame';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { solanaRefusalText } from './solana_refusal_text';

/** Tells what the wallet has kept from the site. There is nothing to decide. */
export function SolanaRefusalView({ request, isCovered, onAnswer }: RequestViewProps<SolanaRefusalNotice>) {
  return (
    <DappSheetFrame
      title={SolanaDappMessages.refusedTitle}
      host={request.requester.host}
      bodyFor={SolanaDappMessages.xBrowserSolanaRefusedBody}
      keyPrefix="solana_refusal"
      isCovered={isCovered}
      buttons={{
        label: DappMessages.ok,
        viewKey: 'solana_refusal_ok',
        // The answer is false although the button says OK: whoever taps it has read the reason and
        // approved nothing, so no caller may take it for a yes.
        onPressed: () => onAnswer(false),
      }}
    >
      <DappWarning
        kind="danger"
        icon={BlockedIcon}
        text={solanaRefusalText(request)}
        viewKey="solana_refusal_reason"
      />
    </DappSheetFrame>
  );
}
