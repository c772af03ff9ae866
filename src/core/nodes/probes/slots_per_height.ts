/** Solana's slots are so short that healthy nodes differ by dozens; counted in tens they compare like others' heights. */
export const slotsPerHeight = 10;
