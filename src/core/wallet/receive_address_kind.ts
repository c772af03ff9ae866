/** The addresses that a Zcash wallet can be paid at, in the order in which they are offered. */
export type ReceiveAddressKind = 'unified' | 'transparent' | 'sapling';
