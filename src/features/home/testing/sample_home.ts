/*
 * Holds a sample state that its owner changes directly, without events, session or reads; `change`
 * keeps the fields that it isn't given.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { Cubit } from '#/toolkit/bloc';
import type { WalletHomeState } from '../presentation/wallet_home_state';
import { sampleHomeState } from './sample_home_state';

/** A home that is told what its wallet says. */
export class SampleHome extends Cubit<WalletHomeState> {
  constructor(coin: CoinType) {
    super(sampleHomeState(coin));
  }

  change(changes: Partial<WalletHomeState>): void {
    this.emit(this.state.copyWith(changes));
  }
}
