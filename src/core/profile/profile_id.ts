/** "real", or the twelve lower-case hexadecimal digits of a decoy profile. */
export type ProfileId = string;

export const ProfileId = {
  real: 'real',
  isReal: (id: ProfileId): boolean => id === 'real',
  isDecoy: (id: ProfileId): boolean => /^[0-9a-f]{12}$/.test(id),
} as const;
