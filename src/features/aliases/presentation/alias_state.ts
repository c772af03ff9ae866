import type { AliasCost } from '#/core/aliases/alias_service';
import { Value } from '#/toolkit/value';

/**
 * The step of a claim. "unclear": the alias may be paid for, but nobody can say so, and a new claim could cost as much
 * again.
 */
export type AliasFlow = 'none' | 'claim' | 'confirm' | 'pending' | 'unclear' | 'done';

/** The verdict on the typed name. "invalid" also when it could not be checked. */
export type AliasStatus = 'idle' | 'checking' | 'invalid' | 'taken' | 'available';

export class AliasState extends Value<{
  readonly flow: AliasFlow;
  /** The name that is claimed, without "@". */
  readonly input: string;
  readonly status: AliasStatus;
  /** What there is to say about the name or its registration. */
  readonly message: string;
  /** Of `input`, while that is available. */
  readonly cost: AliasCost | null;
  /** The wallet's own ones, without "@". The first counts most. */
  readonly aliases: readonly string[];
  /** It is known which aliases the wallet has. */
  readonly detected: boolean;
  /** Of the registration that this claim made. */
  readonly txId: string | null;
  readonly bannerDismissed: boolean;
}> {
  static readonly initial = new AliasState({
    flow: 'none',
    input: '',
    status: 'idle',
    message: '',
    cost: null,
    aliases: [],
    detected: false,
    txId: null,
    bannerDismissed: false,
  });

  get hasAlias(): boolean {
    return this.aliases.length > 0;
  }

  /** The wallet has none, and its owner may want one. */
  get isOffered(): boolean {
    return this.detected && !this.hasAlias && !this.bannerDismissed;
  }

  /** "@" and the first alias; empty without one. */
  get handle(): string {
    const [first] = this.aliases;
    return first === undefined ? '' : `@${first}`;
  }
}
