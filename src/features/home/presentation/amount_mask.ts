/** Stands for a hidden amount in the header, in a sheet or in a notice. Assets and activity have the shorter `hiddenAmount`. */
export const amountMask = '••••••';
