/*
 * Draws one order as a card: its asset, amounts, time and status, then whatever needs attention.
 * Names, moment and status come from shared text helpers, and the amounts from amountsOf. The
 * button to send needs both an order that awaits its deposit and a handler from the list, so
 * withholding the handler hides it whatever the order says.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { RampMessages } from '#/l10n/ramp_messages';
import { Decimal } from '../../domain/decimal';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { rampCrypto, rampFiat } from '../texts/ramp_money';
import { rampAssetOf, rampOrderMoment, rampRequoteMessage, rampTickerOf } from '../texts/ramp_order_texts';
import styles from './order_tile.module.css';
import { StatusChip } from './status_chip';

interface OrderTileProps {
  readonly order: RampOrderRecord;
  readonly coin: CoinType;
  /** Left out: something else is under way. */
  readonly onSendNow?: () => void;
}

/** One purchase or sale, and what can be done about it. */
export function OrderTile({ order, coin, onSendNow }: OrderTileProps) {
  const { awaitsDeposit, depositMismatch, externalTransactionId: id, failureReason, flow, state } = order;
  // May be missing, in which case the logo is left out; the ticker is asked for separately and
  // still fills the title.
  const asset = rampAssetOf(coin, order);
  const ticker = rampTickerOf(coin, order);
  // Either amount can be null and is then left out of the tile.
  const [crypto, fiat] = amountsOf(order);
  return (
    <AccentSurface variant="card" padding="12px 14px" viewKey={`ramp_order_${id}`}>
      <div className={styles.top}>
        {asset && <AssetLogo asset={asset} size={28} />}
        <div className={styles.facts}>
          <div className={styles.names}>
            <bdi className={styles.title}>
              {flow === 'buy' ? RampMessages.xRampOrderBuy(ticker) : RampMessages.xRampOrderSell(ticker)}
            </bdi>
            <span className={styles.moment}>{rampOrderMoment(order)}</span>
          </div>
          <div className={styles.amounts}>
            {crypto && <bdi className={styles.crypto}>{rampCrypto(crypto, ticker)}</bdi>}
            {fiat && <bdi className={styles.fiat}>{rampFiat(fiat, order.fiat)}</bdi>}
          </div>
        </div>
      </div>
      <div className={styles.status}>
        <StatusChip order={order} />
        {awaitsDeposit && onSendNow && (
          <button
            type="button"
            className={styles.send}
            data-key={`ramp_send_now_${id}`}
            data-ripple
            onClick={onSendNow}
          >
            {RampMessages.sendNow}
          </button>
        )}
      </div>
      {state === 'requoteRequired' && <p className={styles.warning}>{rampRequoteMessage(order)}</p>}
      {depositMismatch && <p className={styles.warning}>{RampMessages.depositMismatch}</p>}
      {state === 'failed' && failureReason && (
        <p className={styles.reason} dir="auto" data-key={`ramp_order_failure_${id}`}>
          {failureReason}
        </p>
      )}
    </AccentSurface>
  );
}

/** Until MoonPay says more, what was entered stands for its side. */
function amountsOf({ amount, cryptoAmount, fiatAmount, flow }: RampOrderRecord) {
  const read = (text: string | null) => Decimal.read(text ?? '');
  // A sale is entered in crypto and a purchase in fiat, so amount may fill only that side. A sale
  // of '0.5' without further figures gives 0.5 and null; once cryptoAmount can be read, it wins
  // over amount. The order, crypto before fiat, is what OrderTile unpacks.
  return [
    read(cryptoAmount) ?? (flow === 'sell' ? read(amount) : null),
    read(fiatAmount) ?? (flow === 'buy' ? read(amount) : null),
  ] as const;
}
