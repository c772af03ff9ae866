import { StakeRefusedException } from '../../../error/stake_refused';
import { ArrivedPaymentException, RepeatedPaymentException } from '../../../error/transaction_errors';

/** Does something that is refused while the end of the same order before is unknown. For a stake nobody was paid. */
export async function inWordsForStakes<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof ArrivedPaymentException) {
      throw new StakeRefusedException(error.message, 'hasArrived');
    }
    throw error instanceof RepeatedPaymentException
      ? new StakeRefusedException(error.message, 'mayArrive')
      : error;
  }
}
