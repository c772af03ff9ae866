import { lookupTableProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';
import { lamportsPerByte } from '../effects/loader_effect_of';
import type { SolanaEffect } from '../effects/solana_effect';
import { whole } from '../effects/whole';

const [create, extend] = [0, 2];
/** With what the network counts for each account. */
const emptyTableBytes = 184n;
const addressBytes = 32n;

/** What lookup tables cost whoever pays for them, as far as instructions tell. Whoever may close one gets it. */
export function tableDepositsIn({ accountKeys, wire }: SolanaDappTransaction): readonly SolanaEffect[] {
  return wire.message.instructions.flatMap(({ accountIndexes, data: bytes, programIndex }) => {
    const data = new InstructionData(bytes);
    const kind = accountKeys[programIndex] === lookupTableProgram ? data.uint32(0) : null;
    const added = kind === extend ? addressBytes * (data.uint64(4) ?? 0n) : 0n;
    const size = kind === create ? emptyTableBytes : added;
    const [destination, , authority] = Array.from(accountIndexes, (index) => accountKeys[index]);
    return whole({ kind: 'transfer', authority, destination, lamports: size * lamportsPerByte }) ?? [];
  });
}
