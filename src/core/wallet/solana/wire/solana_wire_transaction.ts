import { SolanaMessage } from './solana_message';
import { SolanaWireFormatException, SolanaWireReader } from './solana_wire_reader';

const longestTransaction = 1232;
const signatureLength = 64;

/** A transaction as it travels: signatures, some of them perhaps still empty, and the message that they sign. */
export class SolanaWireTransaction {
  private constructor(
    readonly bytes: Uint8Array,
    /** One for each signer of the message, in their order. */
    readonly signatures: readonly Uint8Array[],
    readonly messageOffset: number,
    readonly message: SolanaMessage,
  ) {}

  static parse(values: ArrayLike<number>): SolanaWireTransaction {
    if (values.length > longestTransaction) {
      throw new SolanaWireFormatException(
        `the transaction is ${values.length} bytes; the network takes at most ${longestTransaction}`,
      );
    }
    const reader = new SolanaWireReader(values);
    const signatures = reader.list(() => reader.take(signatureLength));
    const messageOffset = reader.position;
    const message = new SolanaMessage(reader);
    const { requiredSignatures } = message;
    if (signatures.length !== requiredSignatures) {
      throw new SolanaWireFormatException(
        `the transaction carries ${signatures.length} signatures for ${requiredSignatures} signers`,
      );
    }
    return new SolanaWireTransaction(Uint8Array.from(values), signatures, messageOffset, message);
  }

  /** What every signer signs. */
  get messageBytes(): Uint8Array {
    return this.bytes.slice(this.messageOffset);
  }

  get isSigned(): boolean {
    return this.signatures.every((signature) => signature.some((byte) => byte !== 0));
  }

  /** Where the address signs; null when it needn't. */
  slotOf(address: string): number | null {
    const slot = this.message.signers.indexOf(address);
    return slot < 0 ? null : slot;
  }

  /** A copy of the bytes with this signature. The others stay as they came. */
  withSignature(slot: number, signature: Uint8Array): Uint8Array {
    if (signature.length !== signatureLength) {
      throw new RangeError('signature: not 64 bytes');
    }
    if (!(slot in this.signatures)) {
      throw new RangeError(`slot: ${slot} of ${this.signatures.length}`);
    }
    const copy = this.bytes.slice();
    copy.set(signature, this.messageOffset - (this.signatures.length - slot) * signatureLength);
    return copy;
  }
}

export function parseSolanaWireTransaction(values: ArrayLike<number>): SolanaWireTransaction {
  return SolanaWireTransaction.parse(values);
}
