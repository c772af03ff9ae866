import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { PaymentOrder } from '../payment_order';
import type { Random } from '../random';
import type { OrderScene } from './order_scene';
import type { OrderingPhone } from './ordering_phone';

interface PaymentBeside {
  readonly order: PaymentOrder;
  readonly phone: OrderingPhone;
}

/** What the same wallets pay by "Send" meanwhile. It takes coins and numbers that orders are paid with, too. */
export class PaymentsBeside {
  readonly #scene: OrderScene;
  #payments: readonly PaymentBeside[] = [];
  /** So that no two are equal. */
  #count = 0n;

  constructor(scene: OrderScene) {
    this.#scene = scene;
  }

  /** Somebody new, or who was to get something before and may not have it. Gives what its sender reads. */
  async pay(phone: OrderingPhone, random: Random): Promise<string> {
    const { faults, waitFor, world } = this.#scene;
    const { wallet } = phone;
    const open = this.#payments.filter((one) => one.phone === phone && one.order.isOpen);
    const { order } = open[random(open.length + 1)] ?? (await this.#begin(phone));
    const [payee = ''] = order.payees;
    this.#count += 1n;
    const amount = world.amount + this.#count;
    let id = '';
    let said: string | null = null;
    const paying = async () => {
      const transaction = await world.build(wallet, payee, amount);
      try {
        id = await transaction.commit();
      } finally {
        id ||= transaction.id;
      }
    };
    const isRead = () => phone.wallet === wallet; // Nobody reads what an app says that has ended.
    const onError = (error: unknown) => {
      if (error instanceof BroadcastUncertainException) {
        order.onUnclear({ id: error.txId ?? id, amount });
      } else {
        const fault = order.onRefused(error);
        faults.push(...(fault ? [fault] : []));
      }
      said = `${error}`;
    };
    const onSent = () => {
      order.onSent(id, amount);
      said = 'sent';
    };
    void paying().then(
      () => isRead() && onSent(),
      (error) => isRead() && onError(error),
    );
    await waitFor(phone, random, () => said !== null);
    if (said === null) {
      order.onUnclear({ id, amount });
    }
    return `${amount} to ${payee} from the ${phone.name} phone: ${said ?? 'cut short'} ${id}`;
  }

  /** Its wallet is a new one, and can't tell what became of them. */
  forget(phone: OrderingPhone): void {
    this.#payments = this.#payments.filter((one) => one.phone !== phone);
  }

  /** All has healed: payees have what was told. */
  async check(phone: OrderingPhone): Promise<void> {
    const { faults, world } = this.#scene;
    const rows = await activityOf(phone);
    const failed = new Set(rows.filter(({ purpose }) => purpose === 'failed').map(({ txId }) => txId));
    for (const { order } of this.#payments.filter((one) => one.phone === phone)) {
      const [payee = ''] = order.payees;
      const received = await world.received(payee);
      const allowed = order.allowed(failed);
      if (!allowed.has(received)) {
        faults.push(
          `${payee} got ${received}, but the ${phone.name} phone said ${[...allowed].join(' or ')}`,
        );
      }
    }
  }

  async #begin(phone: OrderingPhone): Promise<PaymentBeside> {
    const payment = { order: new PaymentOrder(await this.#scene.world.payee(), ''), phone };
    this.#payments = [...this.#payments, payment];
    return payment;
  }
}

async function activityOf({ wallet }: OrderingPhone): Promise<readonly WalletTransfer[]> {
  const rows: WalletTransfer[] = [];
  for (let hasOlder = true; hasOlder; ) {
    const page = await wallet.getTransfersPage({ limit: 50, offset: rows.length });
    rows.push(...page.transfers);
    ({ hasOlder } = page);
  }
  return rows;
}
