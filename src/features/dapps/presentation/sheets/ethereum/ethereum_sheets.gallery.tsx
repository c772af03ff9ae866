/*
 * Fills a gallery with one sample sheet for each situation that a web app for Ethereum can bring
 * about. Small builders wrap sample data in real request objects and render the real views. Typed
 * data takes the longer way through the parser and structuredDataOf, so its sheets show what the
 * reading code makes of it, while transactions start from intents written out by hand. The samples
 * share a few addresses and requesters, so a change to one of these shows in many sheets.
 */
import type { ReactNode } from 'react';
import { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import type { JsonObject } from '#/core/utils/json_object';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';
import { EthSignApproval, EthTransactionApproval } from '../../../ethereum/eth_requests';
import { EthTypedData } from '../../../ethereum/eth_typed_data';
import { structuredDataOf } from '../../../ethereum/read_typed_data';
import { DappConnectRequest, DappTokenRequest } from '../../../frame/provider_requests';
import { publishedTypes, typedDataOf } from '../../../testing/typed_data_of';
import { everything } from '../../../tokens/token_call_of';
import { EthConnectView, EthTokenView } from './eth_common_views';
import { EthSignView } from './eth_sign_view';
import { EthTransactionView } from './eth_transaction_view';

const { usdtOnEthereum: usdt } = VerifiedAssets;
const address = sampleAddresses.ethereum;
/**
 * Plays several parts: a token without an entry of its own, a spender, the target of calls and the
 * usual verifying contract. The holdings below are keyed by it, so the assetId of a strange token
 * has to be this very string.
 */
const contract = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
const requester = { tabId: '', host: 'trade.example.org', address };
/** Its end tells whose it is. */
const hidden = { ...requester, host: 'secure.login.your-bank.com.session-8fd02c19a7.example:8443' };
/**
 * Answering a sample settles nothing.
 */
const press = () => {};

/**
 * Messages, sign-ins and typed data all pass through here, and EthSignView picks what to show by
 * the subject.
 */
const sign = (subject: EthSignApproval['subject'], asker = requester) => (
  <EthSignView request={new EthSignApproval(asker, subject)} onAnswer={press} />
);
const message = (text: string, isHex = false) =>
  sign({ kind: 'personalSign', message: { text, isHex }, siwe: null, siweDomainMismatch: false });
/**
 * Flag and asker change together. The domain in the message stays trade.example.org, so with true
 * the hidden host really differs from it, and with false the two are equal.
 */
const signIn = (siweDomainMismatch: boolean) =>
  sign(
    {
      kind: 'personalSign',
      message: { text: '', isHex: false },
      siwe: {
        domain: requester.host,
        statement: 'By signing, you accept the terms of service and the privacy policy of this market.',
        uri: 'https://trade.example.org/login?from=a-long-way-back-to-where-people-were-before',
      },
      siweDomainMismatch,
    },
    siweDomainMismatch ? hidden : requester,
  );
/**
 * The type string declares the struct and its fields, and the message has to supply values for
 * them, as Ballot does with proposalId and support. Passing the account's own address as the last
 * argument gives the sample of an order to the own account.
 */
const typed = (type: string, message: JsonObject, verifyingContract = contract) => {
  const data = typedDataOf(type, message, { name: 'Sample', chainId: 1, verifyingContract });
  return sign(structuredDataOf(EthTypedData.parse(data, 'V4'), address, [usdt]));
};
/**
 * The amount is the ether sent along and isn't derived from the intent, so callers must keep the
 * two in step: the payment passes the same figure as value and as amount. Passing undefined for
 * data keeps the default while a later argument is set. Approvals come from the host with the long
 * name, the rest from the plain one.
 */
const transaction = (
  intent: EthTxIntent,
  data = `0x${'095ea7b3'.repeat(9)}`,
  amount = 0n,
  callsOwnProgram = false,
) => (
  <EthTransactionView
    request={
      new EthTransactionApproval(intent.kind === 'tokenApprove' ? hidden : requester, {
        staged: { amount, fee: 1_234_567_890_123_456n, maxFee: 2_345_678_901_234_567n },
        intent,
        data,
        callsOwnProgram,
      })
    }
    onAnswer={press}
  />
);
/**
 * The contract and the decimals stay the same, so just ticker and name tell these samples apart.
 */
const token = (ticker: string, name: string) =>
  new DappTokenRequest(
    requester,
    new Asset({ id: '', ticker, name, decimals: 18, chain: 'ethereum', contract }),
  );

/** Of a token that the app doesn't know, people read how much they have. */
const holder = { ...requester, holdings: new Map([[contract, 25n * 10n ** 17n]]) };
/**
 * Like transaction, but the requester has holdings: 25n * 10n ** 17n, which is 2.5 at 18 decimals.
 * The sample that sends all of a strange token uses exactly this number.
 */
const callOf = (intent: EthTxIntent, amount = 0n) => (
  <EthTransactionView
    request={
      new EthTransactionApproval(holder, {
        staged: { amount, fee: 1_234_567_890_123_456n, maxFee: 2_345_678_901_234_567n },
        intent,
        data: '0x095ea7b3',
      })
    }
    onAnswer={press}
  />
);

/**
 * The const assertion keeps the kind a literal, without which the copies spread from this wouldn't
 * fit EthTxIntent. Amount and unlimited belong together: the sample of an allowance taken back
 * overrides both.
 */
const allowance = {
  kind: 'tokenApprove',
  contract: usdt.contract ?? '',
  assetId: usdt.id,
  spender: contract,
  amount: everything,
  unlimited: true,
  token: usdt,
} as const;

/**
 * With a null token there is nothing to read decimals from, so the intent carries them itself. The
 * amount is 1 at 18 decimals, less than the 2.5 held. These fields must follow the spread, or the
 * known token would win.
 */
const strange = {
  ...allowance,
  contract,
  assetId: contract,
  amount: 10n ** 18n,
  unlimited: false,
  token: null,
  decimals: 18,
} as const;

/** What web apps for Ethereum ask. */
export default function EthereumSheets() {
  // In ether this is 123.456789012345678901, which uses all 18 places.
  const ether = 123_456_789_012_345_678_901n;
  // Keys name the samples, so each must be unique. Several go to extremes: a message with 60,000
  // characters of filler, text that turns its direction, and 5,000 orders, far beyond the 40
  // fields that TypedFields starts with.
  const sheets: Readonly<Record<string, ReactNode>> = {
    connect: <EthConnectView request={new DappConnectRequest(requester)} onAnswer={press} />,
    'connect to a long name': <EthConnectView request={new DappConnectRequest(hidden)} onAnswer={press} />,
    'a message': message(`Good day!\n\u202enoillim eno yap I ${'and more of it '.repeat(4_000)}The end.`),
    bytes: message(`0x${'00ff'.repeat(80)}`, true),
    'signing in': signIn(false),
    'signing in elsewhere': signIn(true),
    'a permit': typed(
      publishedTypes.permitBatchWitness,
      {
        permitted: [contract, usdt.contract].map((token) => ({ token, amount: everything })),
        spender: contract,
        deadline: 1_767_229_200,
        witness: { offerer: address, note: 'שלום '.repeat(60) },
      },
      '0x000000000022D473030F116dDEE9F6B43aC78BA3',
    ),
    'a sale': typed(
      publishedTypes.batchSale,
      {
        sellToken: usdt.contract,
        sellAmount: 123_456_789,
        buyToken: contract,
        buyAmount: everything,
        validTo: 2 ** 32 - 1,
      },
      '0x9008D19f58AAbD9eD0D60971565AA8510560ab41',
    ),
    'a vote': typed('Ballot(uint256 proposalId,uint8 support)', { proposalId: 412, support: 1 }),
    'an order to the own account': typed('Execute(uint256 mode)', { mode: 1 }, address),
    'a payment': transaction({ kind: 'nativeTransfer', to: address, value: ether }, '0x', ether),
    'a payment in a token': transaction({
      kind: 'tokenTransfer',
      contract,
      assetId: contract,
      to: address,
      amount: everything,
      token: null,
    }),
    'a collectible': transaction({
      kind: 'tokenTransfer',
      contract,
      assetId: contract,
      to: address,
      amount: 7n,
      token: null,
    }),
    'one of many alike': transaction({
      kind: 'tokenTransfer',
      contract,
      assetId: contract,
      to: address,
      amount: 2n,
      number: everything,
      token: null,
    }),
    'an allowance': transaction(allowance),
    'an allowance for somebody': callOf({ ...strange, isForPerson: true }),
    'an allowance at a lender': callOf({ ...strange, unlimited: true, isOdd: true }),
    'an allowance that waits for a signature': callOf({
      ...allowance,
      spender: '0x000000000022D473030F116dDEE9F6B43aC78BA3',
    }),
    'an allowance taken back': callOf({ ...allowance, amount: 0n, unlimited: false }),
    'all of a strange token': callOf({
      ...strange,
      kind: 'tokenTransfer',
      to: address,
      amount: 25n * 10n ** 17n,
    }),
    'ether that is wrapped': callOf(
      {
        kind: 'contractCall',
        to: contract,
        value: 10n ** 18n,
        selector: '0xd0e30db0',
        dataLength: 4,
        wrapping: { amount: 10n ** 18n, from: 'ETH' },
      },
      10n ** 18n,
    ),
    'an allowance that takes ether': transaction(
      {
        kind: 'contractCall',
        to: allowance.contract,
        value: 1n,
        selector: '0x095ea7b3',
        dataLength: 68,
        ofToken: allowance,
      },
      undefined,
      1n,
    ),
    'a call': transaction(
      { kind: 'contractCall', to: contract, value: 1n, selector: '0xac9650d8', dataLength: 1_234 },
      undefined,
      1n,
    ),
    'a call of the own account': transaction(
      { kind: 'contractCall', to: address, value: 0n, selector: '0xe9ae5c53', dataLength: 420 },
      undefined,
      0n,
      true,
    ),
    'a token': <EthTokenView request={token('PEPE', 'Pepe')} onAnswer={press} />,
    'a token with a known name': <EthTokenView request={token('USDT', 'Tether USD')} onAnswer={press} />,
    'a token with a long name': (
      <EthTokenView request={token('\u202eHTE HTE HTE HT…', 'WWWWWWWWWWWWWWW…')} onAnswer={press} />
    ),
    'thousands of fields': typed('Orders(Item[] orders)Item(uint256 amount)', {
      orders: Array.from({ length: 5_000 }, (_, amount) => ({ amount })),
    }),
  };
  return <SheetSamples sheets={sheets} />;
}
