/*
 * Picks the words and warnings that belong to a Zano spending request, by its kind. One component
 * shows a message to sign and the risks of burning, gateways and assets with a known name; the
 * other shows the comment or entries that a page attaches. Both render nothing for kinds that need
 * no words.
 */
import type { Asset } from '#/core/assets/asset';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { knownNamesakeOf } from '../../../tokens/known_namesake_of';
import type { CompanionAmountLine, CompanionSpending } from '../../../zano/companion_requests';
import { DappWarning } from '../dapp_warning';
import { StrangerText } from '../stranger_text';

interface SpendingNotesProps {
  readonly spending: CompanionSpending;
  /** The assets that the wallet shows already. */
  readonly known: readonly Asset[];
}

/** What has to be read before the figures. */
export function SpendingNotes({ known, spending }: SpendingNotesProps) {
  switch (spending.kind) {
    case 'messageSign':
      // The message is shown in both cases, but the general warning about signing is left out for
      // a sign-in.
      return (
        <>
          <StrangerText label={DappMessages.message} text={spending.message} viewKey="companion_message" />
          {!spending.isSignIn && (
            <DappWarning kind="note" text={DappMessages.signWarning} viewKey="companion_sign_warning" />
          )}
        </>
      );
    case 'transfer':
      // One warning is enough for however many gateways. Without one, or with an empty list, this
      // is `false` and renders nothing.
      return spending.destinations.some(({ isGateway }) => isGateway) && <GatewayWarning />;
    case 'burn':
      // The danger warning doesn't depend on a payment; the other two appear only if one goes
      // along with the burn.
      return (
        <>
          <DappWarning kind="danger" text={DappMessages.burnWarning} />
          {spending.payment && (
            <DappWarning kind="note" text={DappMessages.burnPayment} viewKey="companion_burn_payment_note" />
          )}
          {spending.payment?.isGateway && <GatewayWarning />}
        </>
      );
    case 'whitelistAdd':
      // `name` comes after the spread, so the full name is the one that gets compared.
      return <NamesakeWarning {...spending} name={spending.fullName} known={known} />;
    case 'ionicSwap':
    case 'swapAccept':
      // Only the receiving side is checked, since it's there that a known name can make people
      // expect another asset.
      return <NamesakeWarning {...spending.receive} known={known} />;
    default:
      return null;
  }
}

/** What goes onto the chain with it, in the page's words. */
export function AttachedText({ spending }: { spending: CompanionSpending }) {
  // Compares with null, so an empty comment is still handed on to be shown.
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

interface NamesakeWarningProps
  extends Pick<CompanionAmountLine, 'ticker' | 'unverifiedId'>,
    Pick<SpendingNotesProps, 'known'> {
  /** In full, where the wallet is to show it. */
  readonly name?: string;
}

/** Who is promised "500 tdUSD" can get 500 of something that has that name, too. */
function NamesakeWarning({ known, name, ticker, unverifiedId }: NamesakeWarningProps) {
  // Without an `unverifiedId` nothing is looked up and no warning appears. Otherwise the id goes
  // along with the name and the ticker, to be compared with the assets that the wallet shows
  // already.
  const namesake = unverifiedId && knownNamesakeOf({ chain: 'zano', id: unverifiedId, name, ticker }, known);
  return (
    namesake && (
      <DappWarning kind="danger" text={AccountDappMessages.namesake(namesake)} viewKey="companion_namesake" />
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
