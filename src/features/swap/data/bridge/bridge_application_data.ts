import { Env } from '#/config/env';
import { ServerException } from '#/core/error/exceptions';
import type { JsonObject } from '#/core/utils/json_object';
import { parseRsaSpkiPublicKey, type RsaPublicKey } from './bridge_deposit_envelope';

/** The contracts and the key of the bridge, by its own word. Empty where it names none. */
export class BridgeApplicationData {
  readonly rsaPublicKey: string;
  readonly routerContractV2: string;
  readonly tronDepositRouter: string;
  /** Gets on Ethereum what is deposited on TRON. */
  readonly usdt0Composer: string;

  constructor(answer: JsonObject) {
    const textOf = (name: string) => `${answer[name] ?? ''}`.trim();
    this.rsaPublicKey = textOf('rsaPublicKey');
    this.routerContractV2 = textOf('routerContractV2');
    this.tronDepositRouter = textOf('tronDepositRouter');
    this.usdt0Composer = textOf('usdt0Composer');
  }

  /** Seals the notes of deposits. With a false one the bridge would get money and never know for whom. */
  get noteKey(): RsaPublicKey {
    const known = Env.bridgeNoteKey;
    if (known !== '' && known !== this.rsaPublicKey) {
      throw new ServerException(
        'The bridge named another key than the one this wallet knows — nothing was deposited',
      );
    }
    return parseRsaSpkiPublicKey(this.rsaPublicKey);
  }

  get isComplete(): boolean {
    return this.rsaPublicKey !== '' && this.routerContractV2 !== '';
  }

  get hasTronDeposit(): boolean {
    return this.rsaPublicKey !== '' && this.tronDepositRouter !== '' && this.usdt0Composer !== '';
  }
}
