import { ZcashProtocol } from '#/core/money/coin_protocol';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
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
import type { WalletHomeState } from './wallet_home_state';

/** The pools of a Zcash wallet: what is in them, and moving it on. For other wallets nothing happens here. */
export class HomePools {
  readonly #session: HomeSession;
  readonly #nudges: ShieldNudgeStore;
  /** Built, and its funds are locked: it has to be sent or discarded. */
  #staged: PendingTransaction | null = null;
  #isClosed = false;
  /** Rises with each shield that was sent. */
  #sentCount = 0;

  constructor(session: HomeSession, nudges: ShieldNudgeStore) {
    this.#session = session;
    this.#nudges = nudges;
  }

  async read(home: HomeScope): Promise<void> {
    const { wallet, walletId } = this.#session;
    const pools = capabilityOf(wallet, 'PoolBalancesOps');
    if (!pools || !this.#session.isReadable) {
      return;
    }
    const sentCount = this.#sentCount;
    try {
      const poolBalances = await pools.poolBalances();
      const shieldableBalance = await pools.unshieldedBalance();
      const migration = (await capabilityOf(wallet, 'PoolMigrationOps')?.migrationStatus()) ?? null;
      if (sentCount === this.#sentCount) {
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
      // First, because what it locks can't be shielded again.
      await this.#discardStaged();
      const staged = await shield.stageShield();
      this.#staged = staged;
      if (this.#isClosed) {
        await this.#discardStaged();
      }
      return { shieldPlan: new ShieldPlan({ amount: staged.amount, fee: staged.fee }) };
    });
  }

  /** Gives whether the shield was sent. */
  async sendShield(home: HomeScope): Promise<boolean> {
    const staged = this.#staged;
    if (!staged) {
      return false;
    }
    return this.#act(home, 'shield broadcast', async () => {
      try {
        await staged.commit();
      } finally {
        await this.#discardStaged();
      }
      this.#sentCount += 1;
      return { poolNotice: new ShieldSubmittedNotice({ amount: staged.amount }), shieldableBalance: 0n };
    });
  }

  cancelShield(home: HomeScope): void {
    void this.#discardStaged();
    home.change({ shieldPlan: null });
  }

  snoozeShield(home: HomeScope): void {
    home.change({ shieldSnoozed: true });
    storeAside(this.#nudges.snooze(this.#session.walletId));
  }

  async runMigrationStep(home: HomeScope): Promise<void> {
    const pools = capabilityOf(this.#session.wallet, 'PoolMigrationOps');
    if (!pools) {
      return;
    }
    await this.#act(home, 'migration step', async () => {
      await this.#discardStaged();
      const result = await pools.runMigrationStep();
      // The step is done, whatever the wallet can say of the rest.
      const migration = await pools.migrationStatus().catch((error) => {
        AppLogger.w(`Home: the migration could not be read: ${error}`);
        return home.state.migration;
      });
      return { poolNotice: new MigrationStepNotice({ result }), migration };
    });
  }

  close(): void {
    this.#isClosed = true;
    void this.#discardStaged();
  }

  /** One action at a time. Gives whether it went well; the user is told of the rest. */
  async #act(home: HomeScope, name: string, run: () => Promise<Partial<WalletHomeState>>): Promise<boolean> {
    if (home.state.poolActionBusy) {
      return false;
    }
    home.change({ poolActionBusy: true, shieldPlan: null });
    try {
      home.change({ ...(await run()), poolActionBusy: false });
      return true;
    } catch (error) {
      AppLogger.w(`Home: ${name} failed: ${error}`);
      const poolNotice = new PoolActionFailedNotice({ failure: poolFailure(error) });
      home.change({ poolNotice, poolActionBusy: false });
      return false;
    }
  }

  async #discardStaged(): Promise<void> {
    const staged = this.#staged;
    this.#staged = null;
    await staged?.discard();
  }
}
