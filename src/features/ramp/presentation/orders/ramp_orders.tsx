/*
 * Lists the orders as tiles in the order that state.orders already has, and turns a tap to send
 * into an event for that order.
 */
import { guardTaps } from '#/design_system/controls/guard_taps';
import type { RampScreenProps } from '../ramp_screen_props';
import { RampDepositResumed } from '../state/ramp_event';
import { OrderTile } from './order_tile';
import styles from './ramp_orders.module.css';

/** The newest one first. */
export function RampOrders({ state, add }: RampScreenProps) {
  const { coin, depositStage, opening, orders } = state;
  // Takes the send button from all tiles while opening is true or a deposit runs, so a second
  // deposit can't be started from this list.
  const isBusy = opening || depositStage !== 'none';
  return (
    <ul ref={guardTaps} className={styles.list}>
      {orders.map((order) => {
        const { externalTransactionId: orderId } = order;
        return (
          <li key={orderId}>
            <OrderTile
              order={order}
              coin={coin}
              onSendNow={isBusy ? undefined : () => add(new RampDepositResumed({ orderId }))}
            />
          </li>
        );
      })}
    </ul>
  );
}
