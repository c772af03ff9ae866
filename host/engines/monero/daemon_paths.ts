/** What the library asks of its daemon, where the question matters to those who pass it on. */
export const blocksPath = '/getblocks.bin';
export const paymentPath = '/sendrawtransaction';
export const lookUpPath = '/get_transactions';
export const spentPath = '/is_key_image_spent';
export const poolPath = '/get_transaction_pool_hashes.bin';
export const hashesPath = '/gethashes.bin';
