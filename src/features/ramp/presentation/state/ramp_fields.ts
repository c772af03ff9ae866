import type { AssetBalance } from '#/core/assets/asset_balance';
import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import { Value } from '#/toolkit/value';
import type { RampConfig } from '../../domain/ramp_config';
import type { RampFlow } from '../../domain/ramp_flow';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import type { RampSession } from '../../domain/ramp_session';
import type { SellDepositDraft } from '../../domain/sell/sell_deposit_draft';

export type RampLoad = 'loading' | 'ready' | 'failure';

/** Why there is nothing to buy or sell here. */
export type RampUnavailable =
  'notConfigured' | 'regionBlocked' | 'noAssets' | 'sandboxNeedsTestnet' | 'liveNeedsMainnet';

export type RampAmountIssue = 'empty' | 'belowMin' | 'aboveMax' | 'overBalance';

/** The way of a sale's coins: asked for, built, confirmed, sent. */
export type RampDepositStage = 'none' | 'verifying' | 'preparing' | 'ready' | 'sending';

export type RampNoticeKind = 'buyPlaced' | 'depositSent' | 'depositUncertain' | 'failure';

/** Said once. The same said again has another `serial`. */
export class RampNotice extends Value<{
  readonly kind: RampNoticeKind;
  readonly serial: number;
  readonly failure: Failure | null;
  /** The ticker that it speaks of. */
  readonly value: string | null;
}> {}

export interface RampFields {
  readonly coin: CoinType;
  readonly flow: RampFlow;
  readonly load: RampLoad;
  readonly loadFailure: Failure | null;
  readonly config: RampConfig | null;
  readonly balances: ReadonlyMap<string, AssetBalance>;
  readonly walletAddress: string;
  /** What the user picked, offered or not. */
  readonly selectedAssetId: string | null;
  /** As typed: money for a purchase, coins for a sale. */
  readonly amountText: string;
  /** A page of MoonPay's is being made. */
  readonly opening: boolean;
  /** The page that the screen has to open now. */
  readonly session: RampSession | null;
  readonly depositStage: RampDepositStage;
  readonly depositOrderId: string | null;
  readonly draft: SellDepositDraft | null;
  /** Why the last try to send it didn't succeed. */
  readonly depositFailure: Failure | null;
  readonly orders: readonly RampOrderRecord[];
  readonly notice: RampNotice | null;
}
