import { LibraryUtils } from 'monero-ts';

/**
 * For the chain of `monerod --regtest`, on which today's rules hold from block 1 on. The library has the blocks at which
 * the rules of the main network changed, and refuses newer ones before.
 */
const { HEAPU64: memory }: { HEAPU64: BigUint64Array } = await LibraryUtils.loadWasmModule();

/** Its table begins [version, height, threshold, time], and this is the height of version 2. */
let height = memory.indexOf(1_009_827n);
if (memory[height - 1] !== 2n) {
  throw new Error('The library keeps its table of rules in another way now.');
}
for (let version = 2n; memory[height - 1] === version; version += 1n) {
  memory[height] = 1n;
  height += 4;
}
