/*
 * Supplies the text for choosing, checking, confirming and registering an alias, and for showing
 * it afterwards. Fixed strings sit beside small functions that put a handle into a sentence, and
 * one function uses plural to fit a count. The length rule of 6–25 characters is spelled out in
 * several strings here, so a change to the rule touches each of them.
 */
import { plural } from './plural';

export const AliasMessages = {
  aliases: 'Aliases',
  noAddress: "Couldn't load your address",
  stillWaiting: 'Still waiting for the Zano network…',

  claimTitle: 'Claim your alias',
  aliasClaimBody: (handle: string) =>
    `Pick a short, memorable name. People can pay ${handle} instead of typing your address.`,
  nameHint: 'yourname',
  nameRule: '6–25 characters · lowercase a–z and 0–9.',
  reserved: 'Aliases under 6 characters are reserved.',
  tooLong: 'Aliases can be at most 25 characters.',
  malformed: 'Use lowercase a-z and 0-9 only.',
  unknown: 'Alias not found',
  unreachable: 'Could not reach the network.',
  // The positive result of a name check. isTaken is its opposite, while reserved, tooLong and
  // malformed describe names that break the rules.
  isAvailable: (handle: string) => `${handle} is available`,
  isTaken: (handle: string) => `${handle} is already taken.`,
  checkFailed: 'Couldn’t check availability.',
  tryAgain: 'Try again',
  continue: 'Continue',

  confirmTitle: 'Confirm registration',
  confirmBody: "Review the details before it's written on-chain.",
  alias: 'Alias',
  linksTo: 'Links to',
  registrationBurn: 'Registration burn',
  networkFee: 'Network fee',
  totalCost: 'Total cost',
  confirmNote: 'Aliases go live after about 10 confirmations. Each wallet can register one alias.',
  aliasRegisterCta: (alias: string) => `Register ${alias}`,

  ownsOne: 'You already own an alias.',
  oneForEachWallet: 'Zano allows one alias per wallet.',
  notEnoughMoney: 'Not enough unlocked ZANO to cover the alias cost.',
  walletStarting: 'Wallet is still starting. Try again in a moment.',
  registrationFailed: 'Registration failed. Please try again.',

  // Describes work still under way; aliasDoneTitle is for the finished registration.
  aliasPendingTitle: (alias: string) => `Registering ${alias}`,
  pendingBody: 'Broadcasting to the Zano network. This usually takes a few seconds.',
  keepAppOpen: "Don't close the app",

  // Claims neither success nor failure, for an outcome that is not settled. Using
  // registrationFailed instead would invite a second attempt while the first may still go through.
  unclearTitle: (handle: string) => `${handle} isn't confirmed yet`,

  aliasDoneTitle: (handle: string) => `${handle} is yours!`,
  aliasDoneBody: (handle: string) =>
    `Share ${handle} and people can pay you without ever seeing your address.`,
  done: 'Done',

  copy: 'Copy',
  copied: 'Copied',
  aliasCopied: 'Alias copied',
  share: 'Share',
  shareSubject: 'My Rivevir Ovuvor alias',
  aliasCopyHandle: (handle: string) => `Copy ${handle}`,
  aliasShareHandle: (handle: string) => `Share ${handle}`,
  // The count leaves out the alias already on show: with three aliases and one visible, pass 2 to
  // get "2 more aliases".
  aliasMoreTitle: (count: number) => plural(count, { one: '1 more alias', other: `${count} more aliases` }),

  bannerTitle: 'Have an alias?',
  bannerBody: 'Share @yourname instead of a long address.',
  register: 'Register',
  dismiss: 'Dismiss',
} as const;
