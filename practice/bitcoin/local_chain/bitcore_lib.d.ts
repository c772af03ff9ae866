/** What the local chain uses of this library, which comes without types. */
declare module 'bitcore-lib' {
  class Script {
    constructor(bytes: Buffer);
    /**
     * The way to the interpreter, as the default export doesn't hold it.
     */
    static readonly Interpreter: typeof Interpreter;
    static fromAddress(address: string): Script;
    toBuffer(): Buffer;
  }

  class Interpreter {
    static readonly SCRIPT_VERIFY_P2SH: number;
    static readonly SCRIPT_VERIFY_STRICTENC: number;
    static readonly SCRIPT_VERIFY_LOW_S: number;
    static readonly SCRIPT_VERIFY_NULLDUMMY: number;
    static readonly SCRIPT_VERIFY_MINIMALDATA: number;
    static readonly SCRIPT_VERIFY_WITNESS: number;
    static readonly SCRIPT_VERIFY_TAPROOT: number;
    /**
     * Names the reason after `verify` has given false.
     */
    readonly errstr: string;
    /**
     * `input` is the index of the input to check, and `unlocking` is that input's own script;
     * `satoshis` is the value of the coin it spends, which the transaction itself doesn't state.
     */
    verify(
      unlocking: Script,
      locking: Script,
      transaction: Transaction,
      input: number,
      flags: number,
      witness: readonly Buffer[],
      satoshis: number,
    ): boolean;
  }

  interface Input {
    readonly prevTxId: Buffer;
    readonly outputIndex: number;
    readonly script: Script;
    /**
     * Optional, so callers need a fallback for inputs without it.
     */
    getWitnesses?(): readonly Buffer[];
  }

  class Transaction {
    constructor(hex: string);
    readonly id: string;
    readonly vsize: number;
    readonly inputs: readonly Input[];
    /**
     * Plain numbers here, while the chain counts in bigint, so `read` converts them.
     */
    readonly outputs: readonly { readonly satoshis: number; readonly script: Script }[];
  }

  // Both classes are reached through the default export, which callers take apart.
  const library: { readonly Script: typeof Script; readonly Transaction: typeof Transaction };
  export default library;
}
