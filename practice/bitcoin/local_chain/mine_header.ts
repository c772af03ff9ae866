import { idOf } from './hash_twice';
import { MerkleTree } from './merkle_tree';

/** The easiest target that there is: every second hash meets it. */
const target = 0x207fffff;

/** Finds the 80 bytes, in hexadecimal, of a block's header that meets its target. */
export function mineHeader(previous: string, transactions: readonly string[], time: number): string {
  const header = Buffer.alloc(80);
  header.writeUInt32LE(0x20000000, 0);
  Buffer.from(idOf(previous), 'hex').reverse().copy(header, 4);
  Buffer.from(new MerkleTree(transactions).root, 'hex').reverse().copy(header, 36);
  header.writeUInt32LE(time, 68);
  header.writeUInt32LE(target, 72);
  for (let nonce = 0; ; nonce += 1) {
    header.writeUInt32LE(nonce, 76);
    const hex = header.toString('hex');
    if (idOf(hex) < '7fffff') {
      return hex;
    }
  }
}
