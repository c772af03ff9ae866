import { maySpend, wholeBlock } from './read_blocks';
import { MessageReader, messageOf, textMember } from './storage_message';

/** Nothing comes in, nothing goes out, and nothing is signed. */
const emptyTransaction = Buffer.from('020001ff00000000', 'hex');
const emptySection = messageOf([
  textMember('blob', emptyTransaction),
  textMember('prunable_hash', Buffer.alloc(32, 1)),
]).subarray(9);
const emptyText = Buffer.concat([Uint8Array.of(emptyTransaction.length << 2), emptyTransaction]);

interface FoundBlock {
  /** Where it lies in the daemon's answer. */
  readonly blockAt: number;
  readonly indicesAt: number;
  /** Its transactions that concern the wallet, from the reward on. */
  readonly own: ReadonlySet<number>;
}

/**
 * Those blocks of a daemon's answer, with empty transactions in the place of those that the wallet needn't read: the
 * library computes long on each, and asks only how many there are. What the wallet is paid here may be spent here as well,
 * which only the library can tell for sure: whatever may spend that stays too.
 */
export function thinBlocks(answer: Uint8Array, blocks: readonly FoundBlock[]): Uint8Array {
  const paid = new Set(blocks.flatMap((block) => outputsOf(answer, block)));
  return Buffer.concat(blocks.flatMap((block) => thinBlock(answer, block, paid)));
}

function thinBlock(
  answer: Uint8Array,
  { blockAt, own }: FoundBlock,
  paid: ReadonlySet<number>,
): Uint8Array[] {
  const reader = new MessageReader(answer, blockAt);
  const pieces: Uint8Array[] = [];
  let taken = blockAt;
  reader.section((name, kind) => {
    if (name !== 'txs' || own.has(wholeBlock)) {
      return false;
    }
    const count = reader.size();
    for (let transaction = 1; transaction <= count; transaction += 1) {
      const { at } = reader;
      const blob = readBlob(reader, kind);
      if (!own.has(transaction) && !maySpend(blob, paid)) {
        pieces.push(answer.slice(taken, at), kind === 0x8a ? emptyText : emptySection);
        taken = reader.at;
      }
    }
    return true;
  });
  return [...pieces, answer.slice(taken, reader.at)];
}

/** Reads a transaction to its end. */
function readBlob(reader: MessageReader, kind: number): Uint8Array {
  let blob: Uint8Array = emptyTransaction;
  const read = () => {
    const end = reader.textEnd();
    blob = reader.bytes.subarray(reader.at, end);
    reader.at = end;
    return true;
  };
  if (kind === 0x8a) {
    read();
  } else {
    reader.section((name) => name === 'blob' && read());
  }
  return blob;
}

/** The numbers of all outputs of the wallet's transactions, whoever they are for. */
function outputsOf(answer: Uint8Array, { indicesAt, own }: FoundBlock): number[] {
  const outputs: number[] = [];
  if (own.size === 0) {
    return outputs;
  }
  const reader = new MessageReader(answer, indicesAt);
  reader.section(() => {
    const count = reader.size();
    for (let transaction = 0; transaction < count; transaction += 1) {
      reader.section((_, kind) => {
        for (let left = reader.size(); left > 0; left -= 1) {
          const output = reader.number(kind & 0x7f);
          reader.skip(kind & 0x7f);
          if (own.has(transaction) || own.has(wholeBlock)) {
            outputs.push(output);
          }
        }
        return true;
      });
    }
    return true;
  });
  return outputs;
}
