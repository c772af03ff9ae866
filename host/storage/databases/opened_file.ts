import type { DatabaseLoss } from '#/platform/databases/databases';
import type { SqlConnection } from './sql_connection';

export interface OpenOutcome {
  /** There was no file, or it was lost. */
  readonly isNew: boolean;
  readonly loss: DatabaseLoss | null;
}

export interface OpenedFile extends OpenOutcome {
  readonly connection: SqlConnection;
}
