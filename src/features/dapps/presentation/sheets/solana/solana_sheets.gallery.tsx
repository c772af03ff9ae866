/*
 * Fills the Solana sheets with made-up requests, so that they can be looked at without a site or a
 * wallet. The transaction samples are written as differences from one empty review, and each
 * titled list becomes a SolanaTransactionView. Connecting, signing, signing in and refusals are
 * built by hand around the same requester. The names, amounts and texts are long on purpose in
 * places, to show how the sheets bear them.
 */
import type { ReactNode } from 'react';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import { DappConnectRequest, DappMessageRequest } from '../../../frame/provider_requests';
import type { SolanaTransactionReview } from '../../../solana/review/solana_transaction_review';
import { SolanaDappRefusal } from '../../../solana/solana_dapp_refusal';
import {
  SolanaRefusalNotice,
  SolanaSignInApproval,
  SolanaTransactionApproval,
} from '../../../solana/solana_requests';
import { SolanaConnectView, SolanaSignView } from './solana_common_views';
import { SolanaRefusalView } from './solana_refusal_view';
import { SolanaSignInView } from './solana_sign_in_view';
import { SolanaTransactionView } from './solana_transaction_view';

const { usdcOnSolana: usdc } = VerifiedAssets;
const address = sampleAddresses.solana;
const requester = { tabId: '', host: 'trade.example.org', address };
/** Its end tells whose it is. */
const longHost = 'secure.login.your-bank.com.session-8fd02c19a7.example:8443';
const mint = 'DezXAZ8z7PnrnRJjz3wXBoRgixCa6xjnB7YaB1pPB263';
/**
 * A copy of USDC with another id, ticker and contract. ChangeAmount goes by the id, so what it
 * still shares with the verified asset doesn't make it verified.
 */
const added = usdc.copyWith({ id: `solana:${mint}`, ticker: 'JitoSOL', contract: mint });
/**
 * Answers lead nowhere, as a sample has no route to close.
 */
const press = () => {};

/**
 * Without a mint it is drawn as SOL: sol(250_000_000n) reads 0.25.
 */
const sol = (amount: bigint) => ({ amount, decimals: 9, mint: null, asset: null });
/**
 * With six decimals this is 1,234,567.890123, a long amount for a narrow row.
 */
const dollars = { amount: 1_234_567_890_123n, decimals: 6, mint: usdc.contract, asset: usdc };
/**
 * The ground for the samples: they spread it and name only what differs. A new field of the review
 * needs its empty value just here. The fee is in lamports, 0.000005 SOL.
 */
const nothing: SolanaTransactionReview = {
  sends: [],
  taken: [],
  payees: [],
  receives: [],
  fee: 5_000n,
  unstaked: 0n,
  accountSetup: 0n,
  roomForOthers: 0,
  usesUnknownProgram: false,
  movesStake: false,
  mayBringLess: false,
  isUntried: false,
  approvals: [],
  upgrades: [],
  endings: [],
  memos: [],
};
/**
 * The largest number that 64 bits hold. The flag has to be given as well, because allowanceOf
 * doesn't conclude it from the amount.
 */
const unlimited = {
  delegate: address,
  amount: 2n ** 64n - 1n,
  unlimited: true,
  mint,
  decimals: 5,
  asset: null,
};

/**
 * The titles become the names of the samples. In "a payment" one send equals one payee, so the
 * payee's amount is left out; in "several at once" the first review has one send and two payees,
 * three entries, and both amounts show. The second review of "a trade that needs another
 * transaction first" is untried and uses an unknown program, which makes it blind. "nothing that
 * shows changes" and "accounts for many others" both give false in hasChanges. The memo of "a
 * trade" starts with a sign that turns the text around.
 */
const reviews: Readonly<Record<string, readonly SolanaTransactionReview[]>> = {
  'a payment': [
    {
      ...nothing,
      sends: [sol(250_000_000n)],
      payees: [{ ...sol(250_000_000n), address }],
      memos: ['Order 17'],
    },
  ],
  'a trade': [
    {
      ...nothing,
      sends: [sol(123_456_789_123_456_789n), dollars],
      receives: [{ amount: 98_765_432_109_876_543n, decimals: 5, mint, asset: null }],
      accountSetup: 2_039_280n,
      memos: ['\u202eredro ruoy si siht '.repeat(12)],
    },
  ],
  'a usual trade': [
    {
      ...nothing,
      sends: [sol(500_000_000n)],
      receives: [sol(2_039_280n), { ...dollars, amount: 75_120_000n }],
    },
  ],
  'a gift': [
    {
      ...nothing,
      receives: [{ amount: 1n, decimals: 0, mint, asset: null }],
      accountSetup: 2_039_280n,
      usesUnknownProgram: true,
    },
  ],
  allowances: [
    {
      ...nothing,
      approvals: [
        unlimited,
        { ...unlimited, amount: 5_000_000n, unlimited: false, decimals: 6, mint: usdc.contract, asset: usdc },
        { ...unlimited, amount: 17n, unlimited: false, mint: null, decimals: null },
      ],
    },
  ],
  "an update of one's own program": [{ ...nothing, upgrades: [address] }],
  "the end of one's own program": [
    { ...nothing, receives: [sol(1_800_000_000n)], endings: [{ kind: 'closed', address }] },
  ],
  'nothing that shows changes': [{ ...nothing, fee: null, movesStake: true, usesUnknownProgram: true }],
  'accounts for many others': [{ ...nothing, roomForOthers: 12 }],
  'a trade for a token that was added': [
    {
      ...nothing,
      sends: [sol(500_000_000n)],
      receives: [{ amount: 12_000_000n, decimals: 6, mint, asset: added }],
      usesUnknownProgram: true,
    },
  ],
  'a trade that needs another transaction first': [
    { ...nothing, sends: [sol(2_039_280n)] },
    {
      ...nothing,
      sends: [sol(500_000_000n)],
      taken: [sol(500_000_000n)],
      usesUnknownProgram: true,
      isUntried: true,
    },
  ],
  'several at once': [
    { ...nothing, sends: [dollars], payees: [dollars, sol(1n)].map((change) => ({ ...change, address })) },
    { ...nothing, approvals: [unlimited] },
    nothing,
  ],
};

/**
 * The domain is the requester's own host, so this sign-in fits the page that asks. Null stands for
 * the optional parts that a message may leave out, and the long resource tries out the wrapping.
 */
const signIn = {
  domain: requester.host,
  address,
  statement: 'I accept the terms of service.',
  uri: 'https://trade.example.org/login',
  version: '1',
  chainId: 'mainnet',
  nonce: 'oBbLoEldZs',
  issuedAt: '2027-01-01T21:00:00.000Z',
  expirationTime: null,
  notBefore: null,
  requestId: null,
  resources: [`https://trade.example.org/${'terms/'.repeat(20)}`],
};

/** What web apps for Solana ask. */
export default function SolanaSheets() {
  // The transaction samples are spread in from the table above, so a new entry there needs nothing
  // here. Of the two refusals the first gets its text by reason alone. The second has a host as
  // its detail and takes the phishing text; at far less than 253 characters, the long host stays
  // whole.
  const sheets: Readonly<Record<string, ReactNode>> = {
    connect: <SolanaConnectView request={new DappConnectRequest(requester)} onAnswer={press} />,
    'a message': (
      <SolanaSignView
        request={new DappMessageRequest(requester, { text: 'Good day!\n'.repeat(40), isHex: false })}
        onAnswer={press}
      />
    ),
    bytes: (
      <SolanaSignView
        request={
          new DappMessageRequest(
            { ...requester, host: longHost },
            { text: `0x${'00ff'.repeat(80)}`, isHex: true },
          )
        }
        onAnswer={press}
      />
    ),
    'signing in': (
      <SolanaSignInView request={new SolanaSignInApproval(requester, signIn, true)} onAnswer={press} />
    ),
    ...Object.fromEntries(
      Object.entries(reviews).map(([title, list]) => [
        title,
        <SolanaTransactionView
          key={title}
          request={new SolanaTransactionApproval(requester, list, list.length > 1 ? 'open' : null)}
          onAnswer={press}
        />,
      ]),
    ),
    'a refusal': (
      <SolanaRefusalView
        request={new SolanaRefusalNotice(requester, new SolanaDappRefusal('takesAccount'))}
        onAnswer={press}
      />
    ),
    "another site's sign-in": (
      <SolanaRefusalView
        request={new SolanaRefusalNotice(requester, new SolanaDappRefusal('signInMismatch', longHost))}
        onAnswer={press}
      />
    ),
  };
  return <SheetSamples sheets={sheets} />;
}
