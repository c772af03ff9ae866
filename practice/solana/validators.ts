import { solanaValidators } from '#/config/solana_validators';

/** Late ones don't vote, and earn nothing for those who delegated to them. Of gone ones no node knows anything. */
export type ValidatorStatus = 'voting' | 'late' | 'gone';

export interface Validator {
  readonly name: string;
  readonly vote: string;
  /** In hundredths of a percent. */
  commission: number;
  status: ValidatorStatus;
}

const commissions = [500, 550, 0, 700, 800, 1000];

/** Those whom the app offers. All vote at first. */
export function createValidators(): readonly Validator[] {
  return solanaValidators.map(({ name, vote }, index) => ({
    name,
    vote,
    commission: commissions[index] ?? 0,
    status: 'voting',
  }));
}
