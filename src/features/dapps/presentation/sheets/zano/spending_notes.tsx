import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import { hasKnownNamesake } from '../../../frame/has_known_namesake';
import type { CompanionSpending } from '../../../zano/companion_requests';
import { DappWarning } from '../dapp_warning';
import { showInvisible } from '../show_invisible';
import { StrangerText } from '../stranger_text';

/** What has to be read before the figures. */
export function SpendingNotes({ spending }: { spending: CompanionSpending }) {
  switch (spending.kind) {
    case 'messageSign':
      return (
        <StrangerText label={DappMessages.message} text={spending.message} viewKey="companion_message" />
      );
    case 'transfer':
      return spending.destinations.some(({ isGateway }) => isGateway) && <GatewayWarning />;
    case 'burn':
      return (
        <>
          <DappWarning kind="danger" text={DappMessages.burnWarning} />
          {spending.payment && (
            <DappWarning kind="note" text={DappMessages.burnPayment} viewKey="companion_burn_payment_note" />
          )}
          {spending.payment?.isGateway && <GatewayWarning />}
        </>
      );
    case 'whitelistAdd': {
      const { ticker, unverifiedId } = spending;
      const isNamesake = unverifiedId && hasKnownNamesake({ chain: 'zano', id: unverifiedId, ticker });
      return (
        isNamesake && (
          <DappWarning
            kind="danger"
            text={ProviderMessages.namesake(showInvisible(ticker))}
            viewKey="companion_namesake"
          />
        )
      );
    }
    default:
      return null;
  }
}

/** What goes onto the chain with it, in the page's words. */
export function AttachedText({ spending }: { spending: CompanionSpending }) {
  if (spending.kind === 'transfer' && spending.comment !== null) {
    return <StrangerText label={DappMessages.comment} text={spending.comment} viewKey="companion_comment" />;
  }
  return (
    spending.kind === 'burn' &&
    spending.entries !== null && (
      <StrangerText label={DappMessages.attached} text={spending.entries} viewKey="companion_entries" />
    )
  );
}

function GatewayWarning() {
  return (
    <DappWarning
      kind="privacy"
      text={DappMessages.gatewayWarning}
      viewKey="companion_gateway_privacy_warning"
    />
  );
}
