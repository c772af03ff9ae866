import type { JsonObject } from '#/core/utils/json_object';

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

  get isComplete(): boolean {
    return this.rsaPublicKey !== '' && this.routerContractV2 !== '';
  }

  get hasTronDeposit(): boolean {
    return this.rsaPublicKey !== '' && this.tronDepositRouter !== '' && this.usdt0Composer !== '';
  }
}
