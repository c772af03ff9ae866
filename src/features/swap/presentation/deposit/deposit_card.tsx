/*
 * Turns an order into instructions for paying it: asset and network in the title, the exact
 * amount, a warning about the network, a memo if there is one, and the address as a code and as
 * text. The asset comes from the state, the rest from the order. Whether the order may still be
 * paid is not asked here; OrderProgress settles that before it shows the card.
 */
import { AddressQr } from '#/design_system/address/address_qr';
import { HelpIcon, NetworkIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import { AmberNote } from './amber_note';
import { OrderAmount } from './order_amount';
import styles from './order_lines.module.css';

interface DepositCardProps {
  readonly state: UnifiedSwapState;
  readonly order: ProviderOrder;
}

/** What to send, where and how much, for somebody who pays from outside. */
export function DepositCard({ state, order }: DepositCardProps) {
  // A null amount and an amount of zero both leave out the figure, since "0" would read as
  // something to send. An empty memo means that none is needed. The code to scan holds the address
  // alone, so a memo has to be copied separately and gets its own box above the code.
  const { amount, depositAddress, depositExtraId: memo } = order;
  const { from } = state;
  const { displayTicker, networkLabel } = from;
  return (
    <AccentSurface variant="card" padding="4px 18px">
      <h2 className={styles.title}>{SwapOrderMessages.xSwapDepositSendTo(displayTicker, networkLabel)}</h2>
      {amount !== null && amount > 0n && (
        <OrderAmount
          label={SwapOrderMessages.exactAmount}
          amount={amount}
          asset={from}
          isExact
          viewKey="swap_deposit_amount"
        />
      )}
      <AmberNote icon={NetworkIcon} viewKey="swap_deposit_network">
        <p>
          {SwapOrderMessages.networkLabel} <strong>{networkLabel}</strong>
        </p>
        <p>{SwapOrderMessages.xSwapDepositNetworkOnly(networkLabel)}</p>
      </AmberNote>
      {memo !== '' && (
        <AmberNote icon={HelpIcon} viewKey="swap_deposit_memo_needed">
          <p>{SwapOrderMessages.memoNeeded}</p>
          <div className={styles.memo}>
            <SwapCopyableValue label={SwapOrderMessages.memo} value={memo} viewKey="swap_deposit_memo" />
          </div>
        </AmberNote>
      )}
      <div className={styles.code} data-key="swap_deposit_code">
        <AddressQr data={depositAddress} size={168} padding={12} />
      </div>
      <SwapCopyableValue
        label={SwapOrderMessages.depositAddress}
        value={depositAddress}
        viewKey="swap_deposit_address"
      />
    </AccentSurface>
  );
}
