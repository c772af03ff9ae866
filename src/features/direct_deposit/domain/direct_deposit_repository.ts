import type { DirectDepositAccount } from '#/core/direct_deposit/direct_deposit_account';
import type { Result } from '#/core/error/result';
import type { DirectDepositProfile } from './direct_deposit_profile';

/** The swap partner that turns what arrives on other chains into tdUSD. */
export interface DirectDepositRepository {
  /** `label` tells the partner which app asks. */
  enable(zanoAddress: string, label: string): Promise<Result<DirectDepositAccount>>;
  refresh(userId: string): Promise<Result<DirectDepositProfile>>;
  /** Asks the partner to look for deposits now. */
  armDetection(userId: string): Promise<Result<void>>;
  /** False also when nobody answers. */
  checkHealth(): Promise<boolean>;
}
