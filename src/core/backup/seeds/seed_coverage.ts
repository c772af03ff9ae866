import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import { type CoinName, CoinType } from '../../coins/coin_type';
import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';

const states = {
  notCaptured: true,
  /** Sealed on this device, on its way. */
  captured: true,
  /** In the backup. */
  published: true,
  needsPassphrase: true,
  skipped: true,
  failed: true,
  /** Tried again by a later sync. */
  deferred: true,
};

export type SeedCoverageState = keyof typeof states;

interface SeedCoverageFields {
  /** The wallet's id in the registry. */
  readonly key: string;
  readonly coin: CoinName;
  readonly state: SeedCoverageState;
  /** Null until its phrase was read once. */
  readonly fingerprint: string | null;
  /** Why it is held back. Never an error's text, which may quote the phrase. */
  readonly reason: string | null;
  readonly updatedAtMs: number;
  /** The backup that last carried it. */
  readonly publishedGenerationId: string | null;
}

type Details = 'fingerprint' | 'reason' | 'publishedGenerationId';

/** How far the phrase of one wallet has come on its way into the backup. */
export class SeedCoverage extends Value<SeedCoverageFields> {
  static override readonly oneShotFields = { reason: null };

  constructor(fields: Omit<SeedCoverageFields, Details> & Partial<Pick<SeedCoverageFields, Details>>) {
    super({ fingerprint: null, reason: null, publishedGenerationId: null, ...fields });
  }

  /** Null for what this version can't read: the wallet then counts as one whose phrase was never read. */
  static fromJson(key: string, json: unknown): SeedCoverage | null {
    try {
      const record = new JsonRecord(json);
      const coin = CoinType.byName(record.text('coin'));
      return (
        coin &&
        new SeedCoverage({
          key,
          coin: coin.name,
          state: record.nameOrNull('state', states) ?? 'notCaptured',
          fingerprint: record.textOrNull('fingerprint'),
          reason: record.textOrNull('reason'),
          updatedAtMs: record.integerOrNull('updatedAtMs') ?? 0,
          publishedGenerationId: record.textOrNull('publishedGenerationId'),
        })
      );
    } catch (error) {
      if (error instanceof FormatException) {
        return null;
      }
      throw error;
    }
  }

  toJson(): JsonObject {
    const { coin, state, fingerprint, reason, updatedAtMs, publishedGenerationId } = this;
    return {
      coin,
      state,
      fingerprint: fingerprint ?? undefined,
      reason: reason ?? undefined,
      updatedAtMs,
      publishedGenerationId: publishedGenerationId ?? undefined,
    };
  }
}
