/** A pool of a Zcash wallet, in the order in which they are shown. */
export type PoolName = 'transparent' | 'sapling' | 'orchard' | 'ironwood';
