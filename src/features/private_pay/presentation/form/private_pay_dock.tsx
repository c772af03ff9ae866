/*
 * Draws the two halves at the foot of the form, the tdUSD cost on the left and the payee's token
 * on the right, around whatever the form puts below them. Both halves follow from the state alone:
 * the cost from the current quote, the token texts from the target and the payout. The left half
 * can't be chosen; a tap on the right one goes back to the form through onChooseToken.
 */
import type { ReactNode } from 'react';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { DockChoice } from '#/features/send/presentation/form/dock/dock_choice';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { PrivatePayState } from '../private_pay_state';
import { privatePayTdusdText } from '../private_pay_texts';

interface PrivatePayDockProps {
  readonly state: PrivatePayState;
  readonly onChooseToken: () => void;
  /** What stands below the two halves. */
  readonly children: ReactNode;
}

/** The foot of the form: what the payment costs, what the payee gets, and below them the keypad. */
export function PrivatePayDock({ state, onChooseToken, children }: PrivatePayDockProps) {
  // The token is open to choice only when there is a target whose own payout is null. Without a
  // target the test compares undefined with null and fails, so nothing is offered before a payee
  // is known.
  const { currentQuote, payout, quoting, target } = state;
  // Empty without a current quote; the title then says that there is no price, and the circle
  // turns if one is being fetched. A known cost hides the circle even while quoting is true.
  const cost = currentQuote && privatePayTdusdText(currentQuote.cost);
  const { detail, title } = tokenTexts(state);
  return (
    <div data-key="private_pay_dock">
      <SendDockPanel
        left={
          <DockChoice
            label={PrivatePayMessages.youPay}
            value={cost ?? ''}
            picture={!cost && quoting && <ProgressCircle size={18} thickness={2} />}
            title={cost ?? PrivatePayMessages.noPrice}
            detail={PrivatePayMessages.youPay}
            hasChoice={false}
            viewKey="private_pay_you_pay"
          />
        }
        right={
          <DockChoice
            label={PrivatePayMessages.token}
            value={`${title}, ${detail}`}
            picture={target && payout && <SwapAssetLogo asset={payout.asset} size={32} />}
            title={title}
            detail={detail}
            hasChoice={target?.payout === null}
            onTap={onChooseToken}
            viewKey="private_pay_token"
          />
        }
      >
        {children}
      </SendDockPanel>
    </div>
  );
}

function tokenTexts({ payout, target }: PrivatePayState) {
  // The network comes from the address, so without a target there is none to name, and the detail
  // asks for the address instead.
  if (!target) {
    return { title: PrivatePayMessages.token, detail: PrivatePayMessages.tokenNeedsAddress };
  }
  // The payout may still be null here: the title then asks for a choice, while the network is
  // already known.
  return {
    title: payout?.asset.displayTicker ?? PrivatePayMessages.chooseToken,
    detail: target.network.displayName,
  };
}
