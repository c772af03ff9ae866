/*
 * Lays out samples of the Tron sheets for the gallery: connecting, messages, each kind of
 * transaction, and a token. Small builders wrap sample data in the real request classes and hand
 * these to the real views, so the pictures come from the same rendering code that pages' requests
 * go through. Answers lead nowhere.
 */
import type { ReactNode } from 'react';
import { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import type { TronFeeQuote } from '#/core/wallet/tron/tron_fee_quote';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import { DappConnectRequest, DappMessageRequest, DappTokenRequest } from '../../../frame/provider_requests';
import { everything } from '../../../tokens/token_call_of';
import { TronTransactionApproval } from '../../../tron/tron_requests';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';
import { TronConnectView, TronSignView, TronTokenView } from './tron_common_views';
import { TronTransactionView } from './tron_transaction_view';

const { usdtOnTron: usdt } = VerifiedAssets;
const address = sampleAddresses.tron;
/**
 * Plays several parts: the strange token, the spender of the allowance, the called contract and
 * the token to add.
 */
const contract = 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59';
/**
 * The amount is 2^63 − 1, the largest signed 64-bit integer, so the rows have to hold a very long
 * figure. The key is the `tokenId` of the TRC-10 sample, which asks for exactly this much.
 */
const holdings = new Map([['1002000', 9_223_372_036_854_775_807n]]);
/**
 * The samples share this requester, except for the allowance, which gets the long host below.
 */
const requester = { tabId: '', host: 'trade.example.org', address, holdings };
/** Its end tells whose it is. */
const hidden = { ...requester, host: 'secure.login.your-bank.com.session-8fd02c19a7.example:8443' };
const press = () => {};

/**
 * The default quote of `transaction`, and the base that other quotes spread. Whoever overrides
 * `totalSun` has to set `isFree` to false as well, because the fee row goes by `isFree` and would
 * still say that it's free.
 */
const free: TronFeeQuote = {
  bandwidthBytes: 268,
  energy: 0n,
  bandwidthBurnSun: 0n,
  energyBurnSun: 0n,
  activationFeeSun: 0n,
  feeLimitSun: null,
  totalSun: 0n,
  ceilingSun: null,
  isFree: true,
};
/**
 * The ceiling of 100.345 TRX lies above the total of 13.84485 TRX, so the row for the maximum fee
 * appears.
 */
const call: TronFeeQuote = { ...free, totalSun: 13_844_850n, ceilingSun: 100_345_000n, isFree: false };

/** The clock stands still, so that each picture is the same. */
const transaction = (
  intent: TronTxIntent,
  quote = free,
  { earlier = null, expirationMs = 60_000 }: { earlier?: 'open' | null; expirationMs?: number } = {},
) => (
  <TronTransactionView
    request={
      new TronTransactionApproval(intent.kind === 'tokenApprove' ? hidden : requester, {
        intent,
        quote,
        earlier,
        raw: { expirationMs },
        clock: { now: () => 0 },
      })
    }
    onAnswer={press}
  />
);
const message = (text: string, isHex = false) => (
  <TronSignView request={new DappMessageRequest(requester, { text, isHex })} onAnswer={press} />
);

/** What web apps for Tron ask. */
export default function TronSheets() {
  // The keys name the samples. Since the clock reads 0, an `expirationMs` of 60,000 leaves time to
  // approve, while 0 shows the expired sheet. The long samples test how data is cut or scrolled:
  // the bytes message has 160 bytes, and the call has 1,200.
  const sheets: Readonly<Record<string, ReactNode>> = {
    connect: <TronConnectView request={new DappConnectRequest(requester)} onAnswer={press} />,
    'a message': message('Sign in to the market. Nonce: 8fd02c19a7'),
    bytes: message(`0x${'00ff'.repeat(80)}`, true),
    'a payment': transaction({ kind: 'trxTransfer', to: address, amount: 1_000_000n }),
    'to a new account': transaction(
      { kind: 'trxTransfer', to: address, amount: 12_345_678_901_234n },
      { ...free, totalSun: 1_100_000n, activationFeeSun: 1_000_000n, isFree: false },
    ),
    'a payment that came too late': transaction(
      { kind: 'trxTransfer', to: address, amount: 1_000_000n },
      free,
      { expirationMs: 0 },
    ),
    'a payment again': transaction({ kind: 'trxTransfer', to: address, amount: 1_000_000n }, free, {
      earlier: 'open',
    }),
    "a payment in a token of the chain's own": transaction({
      kind: 'trc10Transfer',
      tokenId: '1002000',
      to: address,
      amount: 9_223_372_036_854_775_807n,
    }),
    'a payment in a strange token': transaction(
      { kind: 'tokenTransfer', contract, assetId: contract, to: address, amount: everything, token: null },
      call,
    ),
    'an allowance': transaction(
      {
        kind: 'tokenApprove',
        contract: usdt.contract ?? '',
        assetId: usdt.id,
        spender: contract,
        amount: everything,
        unlimited: true,
        token: usdt,
      },
      call,
    ),
    'a call': transaction(
      {
        kind: 'contractCall',
        contract,
        callValue: 1n,
        selector: '0xac9650d8',
        data: 'ac9650d8'.repeat(300),
      },
      call,
    ),
    'a token': (
      <TronTokenView
        request={
          new DappTokenRequest(
            requester,
            new Asset({ id: '', ticker: 'SUN', name: 'Sun Token', decimals: 18, contract }),
            true,
          )
        }
        onAnswer={press}
      />
    ),
  };
  return <SheetSamples sheets={sheets} />;
}
