/*
 * Writes the flow, the asset and the amount into the shared state. The amount is cleared when its
 * unit changes: with another flow, or with another asset in a sale. `fillMaximum` waits for a fee
 * reserve in between, so it compares the state before and after.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { maxFeeReserve } from '#/features/swap/domain/fees/max_fee_reserve';
import { Decimal } from '../../../domain/decimal';
import type { RampFlow } from '../../../domain/ramp_flow';
import type { RampScope } from './ramp_scope';

/** What the user fills in. */
export class RampInputs {
  readonly #wallet: WalletBase;

  constructor(wallet: WalletBase) {
    this.#wallet = wallet;
  }

  changeFlow(ramp: RampScope, flow: RampFlow): void {
    if (flow !== ramp.state.flow) {
      ramp.change({ flow, amountText: '' });
    }
  }

  /** An amount of money stays the same, an amount of coins doesn't. */
  selectAsset(ramp: RampScope, assetId: string): void {
    const { amountText, flow, selected } = ramp.state;
    if (assetId !== selected?.id) {
      ramp.change({ selectedAssetId: assetId, amountText: flow === 'sell' ? '' : amountText });
    }
  }

  /** All that can be sold and that MoonPay takes. */
  async fillMaximum(ramp: RampScope): Promise<void> {
    const { amountText, balanceAtomic, flow, selected } = ramp.state;
    if (flow !== 'sell' || !selected) {
      return;
    }
    const left = balanceAtomic - (await this.#reserve(ramp, selected.id, balanceAtomic));
    const { state } = ramp;
    // The user can type or choose another asset during the wait. The result would then belong to
    // an older form and overwrite the newer input.
    const isUntouched =
      state.flow === flow &&
      state.selected?.id === selected.id &&
      state.balanceAtomic === balanceAtomic &&
      state.amountText === amountText;
    if (left <= 0n || !isUntouched) {
      return;
    }
    // Rounds down, so that never more than what is left is filled in: 123456789 atomic units with
    // 8 decimals are 1.23456789, and with 6 amount decimals 1.234567. A `maxAmount` of 1 would
    // make it 1.
    const most = Decimal.ofAtomic(left, selected.decimals).roundedDown(state.amountDecimals);
    const amount = state.maxAmount?.isBelow(most) ? state.maxAmount : most;
    if (amount.isPositive) {
      ramp.change({ amountText: amount.text });
    }
  }

  /** What the payment of all coins costs. */
  async #reserve({ state }: RampScope, assetId: string, balance: bigint): Promise<bigint> {
    const { coin, walletAddress: ownAddress } = state;
    const ratePriced = capabilityOf(this.#wallet, 'RatePricedEngineOps');
    // Only a sale of the native asset sets a reserve aside; for another asset the whole balance
    // counts.
    return assetId === nativeAsset(coin).id
      ? maxFeeReserve({ balance, coin, ownAddress, ratePriced, logTag: 'Ramp' })
      : 0n;
  }
}
