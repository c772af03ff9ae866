import { ChangeNotifier } from '#/toolkit/change_notifier';
import type { CoinType } from '../coins/coin_type';
import { PaymentRequest } from '../payment_links/payment_request';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';

type PaymentDetails = Pick<
  PaymentRequest,
  'amount' | 'atomicAmount' | 'assetId' | 'assetTicker' | 'chainId' | 'memo' | 'references'
>;

export interface PendingTarget extends PaymentDetails {
  readonly address: string;
  readonly coin: CoinType | null;
}

/** Hands whom to pay from a scan or a contact to the send screen, once. */
export class PendingSendTarget extends ChangeNotifier implements ProfileBound {
  #target: PendingTarget | null = null;

  async resetForProfile(): Promise<void> {
    this.#target = null;
  }

  set(address: string, coin: CoinType | null, details: Partial<PaymentDetails> = {}): void {
    this.#target = PaymentRequest.empty.copyWith({ ...details, address, coin });
    this.notifyListeners();
  }

  /** Whoever takes the target has to deal with it: the next one gets null. */
  take(): PendingTarget | null {
    const target = this.#target;
    this.#target = null;
    return target;
  }
}

export const pendingSendTargetToken = boundServiceToken<PendingSendTarget>('PendingSendTarget');
