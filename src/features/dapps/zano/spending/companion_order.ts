import type { AliasService } from '#/core/aliases/alias_service';
import type { JsonObject } from '#/core/utils/json_object';
import type { EngineObject, ZanoCompanionOps } from '#/core/wallet/wallet_capabilities';
import type { CompanionDaemonGateway } from '../companion_daemon_gateway';
import type { CompanionSpending } from '../companion_requests';

/** What a spending request has to do with: the site, the wallet, and those who know the chain. */
export interface SpendingScene {
  readonly origin: string;
  readonly address: string;
  readonly wallet: ZanoCompanionOps;
  readonly gateway: CompanionDaemonGateway;
  readonly aliases: Pick<AliasService, 'getAliasReward' | 'registerAlias' | 'unclearAlias'>;
  /** Wall clock. */
  readonly now: () => number;
  /** Whether the wallet is still the open one. */
  readonly isOpen: () => boolean;
}

/** A request that was found good: what the person is asked, and what a yes sets going. */
export interface CompanionOrder {
  readonly spending: CompanionSpending;
  /** Exactly what `spending` says, and nothing else. */
  readonly run: () => Promise<EngineObject>;
  /** Names the transaction in what `run` gives. Left out: no money moves. */
  readonly txId?: (result: EngineObject) => unknown;
  /** Asked right after the yes; throws a `CompanionRefusal` when it is too late. */
  readonly recheck?: () => void;
  /** What the page reads when it fails. */
  readonly failure: string | ((error: unknown) => string);
}

/** Throws a `CompanionRefusal` for what nobody needs to be asked about. */
export type PrepareOrder = (request: JsonObject, scene: SpendingScene) => Promise<CompanionOrder>;
