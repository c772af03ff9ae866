/*
 * Reads what lies in the pools into the home's state and carries out the actions on it: a shield,
 * staged first and then sent or cancelled, and a migration step, built and sent in one go.
 * Building and sending run inside #act, which keeps the busy flag and turns errors into notices.
 * Between the calls a staged shield lives in the shared Payment; the state's shieldPlan holds just
 * its amounts for display.
 */
import { ZcashProtocol } from '#/core/money/coin_protocol';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import type { Payment } from '#/core/payments/payment';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { PoolMigrationStepResult } from '#/core/wallet/pool_migration';
import type { ShieldNudgeStore } from '#/core/wallet_data/shield_nudge_store';
import type { HomeSession } from '../domain/home_session';
import {
  MigrationStepNotice,
  PoolActionFailedNotice,
  ShieldSubmittedNotice,
} from '../domain/pool_action_notice';
import { poolFailure } from '../domain/pool_failure';
import { ShieldPlan } from '../domain/shield_plan';
import { storeAside } from '../domain/store_aside';
import type { HomeScope } from './home_scope';
import { poolNoticeText } from './page/pool_notice_text';
import type { WalletHomeState } from './wallet_home_state';

/** The pools of a Zcash wallet: what is in them, and moving it on. For other wallets nothing happens here. */
export class HomePools {
  readonly #session: HomeSession;
  readonly #nudges: ShieldNudgeStore;
  readonly #payment: Payment;
  /** Rises with each shield that was sent. */
  #sentCount = 0;

  constructor(session: HomeSession, nudges: ShieldNudgeStore, payment: Payment) {
    this.#session = session;
    this.#nudges = nudges;
    this.#payment = payment;
  }

  async read(home: HomeScope): Promise<void> {
    const { wallet, walletId } = this.#session;
    const pools = capabilityOf(wallet, 'PoolBalancesOps');
    if (!pools || !this.#session.isReadable) {
      return;
    }
    // Taken before the first await, to notice a shield that is sent while the wallet is still
    // answering.
    const sentCount = this.#sentCount;
    try {
      const poolBalances = await pools.poolBalances();
      const shieldableBalance = await pools.unshieldedBalance();
      const migration = (await capabilityOf(wallet, 'PoolMigrationOps')?.migrationStatus()) ?? null;
      // If the count has moved, the balances may date from before the shield. The whole reading is
      // dropped, as it would offer the same funds again.
      if (sentCount === this.#sentCount) {
        // One change after the last await: if any of the reads fails, the earlier values stay
        // together as they were.
        home.change({
          poolBalances,
          shieldableBalance,
          migration,
          shieldMinimum: capabilityOf(wallet, 'ShieldFundsOps') && ZcashProtocol.shieldMinimumAtomic,
          shieldSnoozed: this.#nudges.isSnoozed(walletId),
        });
      }
    } catch (error) {
      AppLogger.w(`Home pool refresh failed: ${error}`);
    }
  }

  /** Builds the shield and shows it as `shieldPlan`. */
  async stageShield(home: HomeScope): Promise<void> {
    const shield = capabilityOf(this.#session.wallet, 'ShieldFundsOps');
    if (!shield) {
      return;
    }
    await this.#act(home, 'staging the shield', async () => {
      // A build that yields nothing makes the result falsy: #act then clears the busy flag and
      // shows neither plan nor notice.
      const staged = await this.#payment.build(() => shield.stageShield());
      return staged && { shieldPlan: new ShieldPlan({ amount: staged.amount, fee: staged.fee }) };
    });
  }

  /** Ends when what was refused can be shielded again. */
  async sendShield(home: HomeScope): Promise<void> {
    // Held in a local because #send discards the payment before the amount is needed for the
    // notice. With nothing staged, a confirmation ends here.
    const { transaction } = this.#payment;
    if (!transaction) {
      return;
    }
    await this.#act(home, 'shield broadcast', async () => {
      if (!(await this.#send())) {
        return null;
      }
      // Must rise before the balance is set to 0 below, or a read still under way could put the
      // old amount back.
      this.#sentCount += 1;
      const { amount } = transaction;
      return { poolNotice: new ShieldSubmittedNotice({ amount }), shieldableBalance: 0n };
    });
    // Stands outside #act, so the notice is shown and the busy flag cleared without waiting for
    // the release. A caller that reads the pools after this method sees the freed funds.
    await this.#payment.released();
  }

  cancelShield(home: HomeScope): void {
    this.#payment.discard();
    home.change({ shieldPlan: null });
  }

  snoozeShield(home: HomeScope): void {
    // Takes effect at once, without waiting for the store; later reads set the flag again from
    // what the store says.
    home.change({ shieldSnoozed: true });
    storeAside(this.#nudges.snooze(this.#session.walletId));
  }

  async runMigrationStep(home: HomeScope): Promise<void> {
    const pools = capabilityOf(this.#session.wallet, 'PoolMigrationOps');
    if (!pools) {
      return;
    }
    await this.#act(home, 'migration step', async () => {
      // #send answers with a mere boolean, so the step's result is carried out of the
      // transaction's function through this array.
      const results: PoolMigrationStepResult[] = [];
      await this.#payment.build(async () =>
        orderedTransaction(async () => {
          results.push(await pools.runMigrationStep());
          return '';
        }),
      );
      // Unless the step was sent, the result is undefined and no notice is given.
      const [result] = (await this.#send()) ? results : [];
      if (!result) {
        return null;
      }
      // The step is done, whatever the wallet can say of the rest.
      const migration = await pools.migrationStatus().catch((error) => {
        // Let through, this error would reach the catch in #act, and a step that worked would be
        // told as failed. The last known status is kept instead.
        AppLogger.w(`Home: the migration could not be read: ${error}`);
        return home.state.migration;
      });
      return { poolNotice: new MigrationStepNotice({ result }), migration };
    });
  }

  /** One action at a time, whose failure the user is told. Null: nobody is there to be told. */
  async #act(
    home: HomeScope,
    name: string,
    run: () => Promise<Partial<WalletHomeState> | null>,
  ): Promise<void> {
    // A second action is dropped, not queued. There is no await between this check and the change
    // that sets the flag, so two calls can't both get through.
    if (home.state.poolActionBusy) {
      return;
    }
    home.change({ poolActionBusy: true, shieldPlan: null });
    const changes = await run().catch((error) => {
      AppLogger.w(`Home: ${name} failed: ${error}`);
      return { poolNotice: new PoolActionFailedNotice({ failure: poolFailure(error) }) };
    });
    // The flag comes after the spread, so no action's changes can leave it set. Spreading null
    // adds nothing, which clears the flag alone.
    home.change({ ...changes, poolActionBusy: false });
    const notice = changes?.poolNotice;
    if (notice) {
      this.#payment.tellWhoLeft(poolNoticeText(notice, this.#session.wallet.coin));
    }
  }

  /** False: the session has ended. Whatever came of it, nothing is left to be sent again. */
  async #send(): Promise<boolean> {
    const outcome = await this.#payment.send();
    // Comes before the throw, so that a failed attempt leaves no transaction behind either and
    // sendShield has nothing to send twice.
    this.#payment.discard();
    if ('error' in outcome) {
      throw outcome.error;
    }
    return outcome.kind === 'sent';
  }
}
