import type { AssetOrderService } from '#/core/assets/asset_order_service';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { type Failure, WalletFailure } from '#/core/error/failures';
import type { UsdPrices } from '#/core/prices/price_service';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import { SyncEtaEstimator } from '#/core/sync/sync_eta_estimator';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import { EngineStoppedSyncStatus, SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { ShieldNudgeStore } from '#/core/wallet_data/shield_nudge_store';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { startPeriodicTimer, startTimer } from '#/toolkit/timers';
import { Value } from '#/toolkit/value';
import type { HomeSession } from '../domain/home_session';
import type { ReopenWallet } from '../domain/reopen_wallet';
import { storeAside } from '../domain/store_aside';
import { HomePools } from './home_pools';
import { HomeReads, type HomeSources } from './home_reads';
import type { HomeScope } from './home_scope';
import {
  WalletHomeAssetOrderChanged,
  WalletHomeAssetsReordered,
  WalletHomeEnabledAssetsChanged,
  type WalletHomeEvent,
  WalletHomeLoadRequested,
  WalletHomeMigrationStepRequested,
  WalletHomePoolNoticeShown,
  WalletHomeRefreshed,
  WalletHomeResumed,
  WalletHomeResyncRequested,
  WalletHomeShieldCancelled,
  WalletHomeShieldConfirmed,
  WalletHomeShieldRequested,
  WalletHomeShieldSnoozed,
  WalletHomeSyncStatusChanged,
} from './wallet_home_event';
import type { WalletHomeState } from './wallet_home_state';

const autoRefreshMs = 15_000;
const catchUpMs = 5_000;

class WalletHomePricesResolved extends Value<{ prices: UsdPrices }> {}

interface WalletHomeParts extends HomeSources {
  readonly session: HomeSession;
  readonly openingState: WalletHomeState;
  readonly reopenWallet: Pick<ReopenWallet, 'call'>;
  readonly visibility: AssetVisibilityService;
  readonly assetOrder: AssetOrderService;
  readonly registry: Pick<WalletRegistry, 'clearRestorePending'>;
  readonly shieldNudges: ShieldNudgeStore;
}

type Emit = Emitter<WalletHomeState>;
type Turn = 'load' | 'refresh' | 'resync' | 'resume';

/**
 * The open wallet, as its home screen shows it. It belongs to one session, so the page makes it below an
 * `ActiveSessionScope`, and it reads the wallet only after its first event:
 *
 *     const home = useBloc(
 *       () => sl.get(walletHomeBlocToken, walletId),
 *       (home) => home.add(new WalletHomeLoadRequested()),
 *     );
 *     const assets = useBlocState(home, ({ whitelistedAssets }) => whitelistedAssets);
 *     return <AssetCardList balances={assets} onReorder={(order) => home.add(new WalletHomeAssetsReordered({ order }))} />;
 *
 * Views take plain values and callbacks as there. A sheet stands outside of the page and follows the home while it is
 * open: it is handed the state holder. What happens once (a payment that has come, a shield to confirm, a notice) is for
 * `useBlocListener`, which hears every state.
 */
export class WalletHomeBloc extends Bloc<WalletHomeEvent | WalletHomePricesResolved, WalletHomeState> {
  readonly #parts: WalletHomeParts;
  readonly #session: HomeSession;
  readonly #reads: HomeReads;
  readonly #pools: HomePools;
  readonly #estimator: SyncEtaEstimator;
  readonly #turns: Record<Turn, (home: HomeScope) => Promise<void>> = {
    load: (home) => this.#load(home),
    refresh: (home) => this.#refresh(home),
    resync: (home) => this.#resync(home),
    resume: (home) => this.#resume(home),
  };
  readonly #waiting = new Set<Turn>();
  #isInTurn = false;
  /** The refresh that waits is to look at the chain first. */
  #looksFirst = false;
  #cancelAutoRefresh: Cancel = () => {};
  #cancelCatchUp: Cancel = () => {};
  readonly #cancelSubscriptions: readonly Cancel[];
}
