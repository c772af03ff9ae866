/** Stands for every hidden total. */
export const amountMask = '••••••';
