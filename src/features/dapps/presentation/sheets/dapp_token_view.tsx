/*
 * Asks whether a token may be added to the wallet, and shows its symbol, name, decimals and full
 * contract address. Since anybody can name a token, the request's token is first compared with
 * those the wallet knows, and the result picks what stands above the rows. Below them a note tells
 * whether the details were named by the site or read from the contract. Layout and buttons come
 * from DappApprovalView, texts and keys of the chain from sheets.
 */
import { AssetRegistry } from '#/core/assets/asset_registry';
import { FullAddress } from '#/design_system/address/full_address';
import { VerifiedIcon } from '#/design_system/icons/icons';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappTokenRequest } from '../../frame/provider_requests';
import { knownNamesakeOf } from '../../tokens/known_namesake_of';
import { DappApprovalView } from './dapp_approval_view';
import { DappNote } from './dapp_note';
import { DappWarning } from './dapp_warning';
import type { ProviderSheets } from './provider_sheets';
import type { RequestViewProps } from './request_view_props';
import { StackedRow } from './stacked_row';
import { StrangerRow } from './stranger_row';

interface DappTokenViewProps extends RequestViewProps<DappTokenRequest> {
  readonly sheets: ProviderSheets;
}

export function DappTokenView({ request, sheets, ...view }: DappTokenViewProps) {
  const { isNamedBySite, known, requester, token } = request;
  // Starts the keys of the whole sheet: with "eth", the warning of a namesake is found as
  // "eth_watch_namesake" and the button to refuse as "eth_watch_reject".
  const keyPrefix = `${sheets.keyPrefix}_watch`;
  // The ticker of a known token that this one could be mistaken for, or null. A ticker "USD" with
  // the name "Tether USD" gives "USDT", so the name counts too.
  const namesake = knownNamesakeOf(token, known);
  // At most one warning is shown: danger for a namesake, else a general note unless the registry
  // has verified the token's id. The name gets a row only where it differs from the ticker.
  return (
    <DappApprovalView
      {...view}
      title={AccountDappMessages.addTokenTitle}
      requester={requester}
      bodyFor={AccountDappMessages.xBrowserEthWatchBody}
      network={sheets.network}
      rows={
        <>
          <StrangerRow
            label={AccountDappMessages.symbol}
            value={token.ticker}
            isEmphasized
            viewKey={`${keyPrefix}_symbol`}
          />
          {token.name !== token.ticker && <StrangerRow label={AccountDappMessages.name} value={token.name} />}
          <SendInfoRow label={AccountDappMessages.decimals}>{token.decimals}</SendInfoRow>
          <StackedRow label={AccountDappMessages.contract}>
            <FullAddress address={token.contract ?? ''} selectable smallestSize={12} />
          </StackedRow>
        </>
      }
      addition={
        isNamedBySite ? (
          <DappNote text={AccountDappMessages.namedBySite} />
        ) : (
          <DappNote icon={VerifiedIcon} text={AccountDappMessages.readFromContract} />
        )
      }
      approveLabel={AccountDappMessages.addTokenTitle}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix={keyPrefix}
    >
      {namesake !== null && (
        <DappWarning
          kind="danger"
          text={AccountDappMessages.namesake(namesake)}
          viewKey={`${keyPrefix}_namesake`}
        />
      )}
      {namesake === null && !AssetRegistry.verifiedAsset(token.id) && (
        <DappWarning kind="note" text={AccountDappMessages.anyName} viewKey={`${keyPrefix}_any_name`} />
      )}
    </DappApprovalView>
  );
}
