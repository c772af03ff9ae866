/*
 * Turns the outcome of a pool action into one sentence for the user, picked by the class of the
 * notice.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import type { PoolMigrationStepKind } from '#/core/wallet/pool_migration';
import { PoolMessages } from '#/l10n/pool_messages';
import {
  MigrationStepNotice,
  type PoolActionNotice,
  ShieldSubmittedNotice,
} from '../../domain/pool_action_notice';

/**
 * The `Record` type makes the compiler ask for a sentence as soon as a new kind of step is added.
 */
const steps: Record<PoolMigrationStepKind, string> = {
  split: PoolMessages.migrationStepSplit,
  migrate: PoolMessages.migrationStepMoved,
  complete: PoolMessages.migrationComplete,
  nothingToDo: PoolMessages.migrationNothingToDo,
};

/** How an action on the wallet's pools ended, in a sentence. */
export function poolNoticeText(notice: PoolActionNotice, coin: CoinType): string {
  if (notice instanceof ShieldSubmittedNotice) {
    return PoolMessages.shieldSubmitted(amountText(notice.amount, coin));
  }
  // What is neither a submitted shield nor a migration step must carry a `failure`, which words
  // its own message.
  return notice instanceof MigrationStepNotice
    ? steps[notice.result.kind]
    : notice.failure.localizedMessage();
}
