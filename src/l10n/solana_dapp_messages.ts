/*
 * Supplies the wording for requests that a Solana site makes: connecting, signing in, signing a
 * message and approving one or more transactions. Fixed texts cover what a transaction does and
 * what the wallet can't tell about it, while the functions put in the site's name or a count. Some
 * texts are chosen by key: `endingOf` and `endings` share the keys `closed` and `givenUp`, so one
 * key yields both the short label and its warning, and `refusals` is keyed by the reason for
 * blocking. Nothing here decides which warning applies; that is up to the caller.
 */
import { plural } from './plural';

/** What Solana's web apps ask, beside what those of other chains ask too. */
export const SolanaDappMessages = {
  network: 'Solana',
  signingInConnects: 'Signing in also connects this site to your wallet.',
  // `place` is printed as given, so it has to count from 1: the first of three is (1, 3),
  // "Transaction 1 of 3". A bare array index would begin at "Transaction 0 of 3".
  transactionOf: (place: number, count: number) => `Transaction ${place} of ${count}`,
  unstaked: 'From your stake',
  accountSetup: 'Account setup',
  roomForOthers: 'Accounts for others',
  upTo: 'Up to',
  wrappedSol: 'wrapped SOL',
  newCodeFor: 'New code for',
  upgrade: 'It replaces the code of a program of yours. Approve this only if the new code is your own.',
  /** Of programs and tokens of the wallet's own. */
  endingOf: { closed: 'Closes program', givenUp: 'Gives up control of' },
  endings: {
    closed: 'It closes a program of yours for good. Approve this only if nobody needs that program any more.',
    givenUp:
      'It gives up your control of a program or token of yours for good. Approve this only if you never want to change it again.',
  },
  memo: 'Memo',
  paidBySite: 'Paid by the site',
  noChanges: "Your balances don't change, apart from the fee.",
  unseen:
    "It uses a program that this wallet can't look into. It could bring less than you see here, or take more, such as all your SOL, tokens or deposits. Only approve if you trust this site.",
  mayBringLess: 'Others can still change what you receive. You could pay, and get nothing for it.',
  movesStake: 'It ends one of your stakes, or gives it to another validator, who may keep all that it earns.',
  untried:
    'This one may need those before it, so nobody could try it yet. You see what it asks for, but not what it brings.',
  untriedUnseen:
    "Nobody could try this yet, and it uses a program that this wallet can't look into. You don't see what it takes: it could be everything in this wallet, for good. Only approve if you trust this site with all of it.",
  needsEarlier: "This one may need those before it. You don't see all that it does.",
  separate:
    'The site can send some of these without the others. You could pay, and never get what another one brings.',
  signedBefore: 'You have just signed about the same. Approve this only if you want both.',
  simulated:
    'Estimated by simulating it now. The result can differ if something changes before it goes through.',

  refusedTitle: 'Request blocked',
  /** Why, by the reason. */
  refusals: {
    malformed: "It isn't a transaction this wallet can read.",
    notSigner: "It doesn't ask this wallet to sign.",
    takesAccount: 'It would hand your wallet over to a program, which could then take everything in it.',
    handsOverAuthority: 'It would give someone else control of one of your accounts.',
    handsOverStake: 'It would give someone else control of your stake.',
    withdrawsStake: 'It would withdraw your stake to someone else.',
    closesToOther: "It would close one of your accounts and send what's in it to someone else.",
    durableNonce: 'It never expires, so it could be sent at any time later.',
    failed: 'The network says it would fail.',
    expired: 'It expired before it could be signed. Try again on the site.',
    lookupChanged: 'The accounts it uses changed while it was being checked. Try again on the site.',
    messageIsTransaction: "It's a transaction disguised as a message.",
    signInMismatch: 'This sign-in is for another account or network.',
  },

  // The site's name opens the sentence here and in the other request bodies, and goes in
  // unaltered, so it has to be ready for display.
  xBrowserSolanaConnectBody: (site: string) => `${site} is asking to connect to your Solana wallet.`,
  // This states that nothing was signed, so it fits only a request that was turned down as a
  // whole. The particular reason is not in it; that text is in `refusals`.
  xBrowserSolanaRefusedBody: (site: string) =>
    `${site} asked for something this wallet won't sign, so nothing was signed.`,
  // For a plain message. A request to sign in has its own body below, because signing in also
  // connects the site, as `signingInConnects` tells the user.
  xBrowserSolanaSignBody: (site: string) => `${site} is asking you to sign a message with your Solana key.`,
  // Goes with `signingInConnects`, which adds the consequence that this sentence leaves out.
  xBrowserSolanaSignInBody: (site: string) => `${site} is asking you to sign in with your Solana wallet.`,
  // The form for one transaction carries no number, while for 3 the other form reads "Confirm 3
  // transactions". Both are built from the same count that the user is about to approve, so it
  // should be the size of the whole request.
  xBrowserSolanaTxTitle: (count: number) =>
    plural(count, { one: 'Confirm transaction', other: `Confirm ${count} transactions` }),
} as const;
