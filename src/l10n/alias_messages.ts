import { plural } from './plural';

export const AliasMessages = {
  aliasClaimBody: (handle: string) =>
    `Pick a short, memorable name. People can pay ${handle} instead of typing your address.`,
  aliasCopyHandle: (handle: string) => `Copy ${handle}`,
  aliasDoneBody: (handle: string) =>
    `Share ${handle} and people can pay you without ever seeing your address.`,
  aliasDoneTitle: (handle: string) => `${handle} is yours!`,
  aliasMoreTitle: (count: number) => plural(count, { one: '1 more alias', other: `${count} more aliases` }),
  aliasPendingTitle: (handle: string) => `Registering ${handle}`,
  aliasRegisterCta: (handle: string) => `Register ${handle}`,
  aliasShareHandle: (handle: string) => `Share ${handle}`,
} as const;
