export const evmAccountPath = "m/44'/60'/0'/0/0";
