import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';

const phases = {
  /** Wallets are being made. */
  wallets: true,
  /** They are done, and contacts, notes and settings come next. */
  metadata: true,
  done: true,
};

export type RestorePhase = keyof typeof phases;

interface RestoreJournalFields {
  /** Where the restore began. Empty: nothing in the account could be read. */
  readonly generationId: string;
  /** Milliseconds since 1970. */
  readonly startedAtMs: number;
  /** The fingerprints that are still to come, in order. */
  readonly pending: readonly string[];
  /** Fingerprint to the wallet's id on this device. */
  readonly restored: ReadonlyMap<string, string>;
  /** Fingerprint to the reason. */
  readonly failed: ReadonlyMap<string, string>;
  readonly phase: RestorePhase;
}

/** How far a restore has come, so that it can go on where it stopped. */
export class RestoreJournal extends Value<RestoreJournalFields> {
  static start(pending: readonly string[], generationId: string, startedAtMs: number): RestoreJournal {
    return new RestoreJournal({
      generationId,
      startedAtMs,
      pending: [...pending],
      restored: new Map(),
      failed: new Map(),
      phase: pending.length > 0 ? 'wallets' : 'metadata',
    });
  }

  /** Reads what `toJson` made. Throws a `FormatException` for anything else. */
  static fromJson(json: unknown): RestoreJournal {
    const record = new JsonRecord(json);
    const { failed, pending, restored } = json as JsonObject;
    return new RestoreJournal({
      generationId: record.text('generationId'),
      startedAtMs: record.integer('startedAtMs'),
      pending: textsIn(pending),
      restored: textsByName(restored),
      failed: textsByName(failed),
      phase: record.nameOrNull('phase', phases) ?? mistyped(),
    });
  }

  get total(): number {
    return this.pending.length + this.done;
  }

  /** How many wallets need nothing more, whether they are there or not. */
  get done(): number {
    return this.restored.size + this.failed.size;
  }

  /** Whether there is anything to go on with. */
  get hasProgress(): boolean {
    return this.restored.size > 0 || this.phase !== 'wallets';
  }

  /** Gives itself when it knows all of them. */
  withPendingAdded(fingerprints: readonly string[]): RestoreJournal {
    const known = new Set([...this.pending, ...this.restored.keys(), ...this.failed.keys()]);
    const added = fingerprints.filter((fingerprint) => !known.has(fingerprint));
    return added.length === 0 ? this : withMore(this, added);
  }

  /** What was restored and is no longer there is due again, or it would count as restored for ever. */
  withGonePending(isThere: (walletId: string) => boolean): RestoreJournal {
    const kept = [...this.restored].filter(([, walletId]) => isThere(walletId));
    const restored = new Map(kept);
    const gone = [...this.restored.keys()].filter((fingerprint) => !restored.has(fingerprint));
    return gone.length === 0 ? this : withMore(this.copyWith({ restored }), gone);
  }

  /** Failures that may have passed are due again: what the user is told of them would no longer be true. */
  withPassingPending(isPassing: (reason: string) => boolean): RestoreJournal {
    const again = [...this.failed]
      .filter(([, reason]) => isPassing(reason))
      .map(([fingerprint]) => fingerprint);
    const failed = new Map([...this.failed].filter(([, reason]) => !isPassing(reason)));
    return again.length === 0 ? this : withMore(this.copyWith({ failed }), again);
  }

  withRestored(fingerprint: string, walletId: string): RestoreJournal {
    const restored = new Map(this.restored).set(fingerprint, walletId);
    return this.copyWith({ pending: without(this.pending, fingerprint), restored });
  }

  withFailed(fingerprint: string, reason: string): RestoreJournal {
    const failed = new Map(this.failed).set(fingerprint, reason);
    return this.copyWith({ pending: without(this.pending, fingerprint), failed });
  }

  withPhase(phase: RestorePhase): RestoreJournal {
    return this.copyWith({ phase });
  }

  toJson(): JsonObject {
    return {
      generationId: this.generationId,
      startedAtMs: this.startedAtMs,
      pending: this.pending,
      restored: Object.fromEntries(this.restored),
      failed: Object.fromEntries(this.failed),
      phase: this.phase,
    };
  }
}

function withMore(journal: RestoreJournal, fingerprints: readonly string[]): RestoreJournal {
  return journal.copyWith({
    pending: [...journal.pending, ...fingerprints],
    phase: journal.phase === 'metadata' ? 'wallets' : journal.phase,
  });
}

function without(pending: readonly string[], fingerprint: string): readonly string[] {
  return pending.filter((other) => other !== fingerprint);
}

function textsIn(json: unknown): readonly string[] {
  const texts: readonly unknown[] = Array.isArray(json) ? json : mistyped();
  return texts.map((text) => (typeof text === 'string' ? text : mistyped()));
}

function textsByName(json: unknown): ReadonlyMap<string, string> {
  const members = Object.entries(isJsonObject(json) ? json : mistyped());
  return new Map(members.map(([name, text]) => [name, typeof text === 'string' ? text : mistyped()]));
}

function mistyped(): never {
  throw new FormatException('not a restore journal');
}
