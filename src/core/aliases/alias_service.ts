import { AliasMessages } from '#/l10n/alias_messages';
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';
import { atomicToZanoString, kFeeAtomic } from '../address/alias_format';

export class AliasResolution extends Value<{
  readonly found: boolean;
  /** Empty when not found. */
  readonly address: string;
  /** What to tell the user; null when found. */
  readonly message: string | null;
}> {
  /** Nobody could say whether the alias exists. */
  static readonly unreachable = AliasResolution.notFound(AliasMessages.unreachable);

  static found(address: string): AliasResolution {
    return new AliasResolution({ found: true, address, message: null });
  }

  static notFound(message: string): AliasResolution {
    return new AliasResolution({ found: false, address: '', message });
  }
}

/** What a registration costs, in atomic units and as ZANO. */
export class AliasCost extends Value<{ readonly reward: bigint; readonly fee: bigint }> {
  /** `reward` is the price that the chain asks for the alias. */
  static fromReward(reward: bigint): AliasCost {
    return new AliasCost({ reward, fee: kFeeAtomic });
  }

  get totalAtomic(): bigint {
    return this.reward + this.fee;
  }

  get rewardZano(): string {
    return atomicToZanoString(this.reward);
  }

  get feeZano(): string {
    return atomicToZanoString(this.fee);
  }

  get totalZano(): string {
    return atomicToZanoString(this.totalAtomic);
  }
}

export class AliasRegistration extends Value<{ readonly txId: string }> {}

/** The short names that stand for addresses on the Zano chain. */
export interface AliasService {
  /** Takes what a user typed. An unreachable network is told in the answer, too. */
  resolveAlias(text: string): Promise<AliasResolution>;
  getAliasByAddress(address: string): Promise<readonly string[]>;
  /** Those of the open wallet, registrations included that the chain doesn't list yet. */
  getMyAliases(): Promise<readonly string[]>;
  /** Those that a wallet had when it was last open. Null: nobody can say. */
  rememberedAliases(walletId: string): readonly string[] | null;
  /**
   * The alias that the open wallet may have paid for in the last hour, though nobody can say so. Null: there is none.
   * Whoever offers a registration all the same makes people pay twice.
   */
  readonly unclearAlias: string | null;
  getAliasReward(alias: string): Promise<AliasCost>;
  /** Pays for the alias and gives it to the open wallet. */
  registerAlias(alias: string): Promise<AliasRegistration>;
}

export const aliasServiceToken = token<AliasService>('AliasService');
