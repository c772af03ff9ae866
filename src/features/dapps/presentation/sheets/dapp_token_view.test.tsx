// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { DappTokenRequest } from '../../frame/provider_requests';
import { type CompanionSpending, CompanionSpendRequest } from '../../zano/companion_requests';
import { EthTokenView } from './ethereum/eth_common_views';
import { CompanionSpendView } from './zano/companion_spend_view';

afterEach(cleanup);

/**
 * In mixed case, while the id made from it below is in lower case.
 */
const contract = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
/**
 * Makes a token of which only ticker and name vary. The name repeats the ticker unless it is
 * given, so a case with one argument tests both at once.
 */
const named = (ticker: string, name = ticker) => {
  const id = `ethereum:${contract.toLowerCase()}`;
  return new Asset({ id, ticker, name, decimals: 6, chain: 'ethereum', contract });
};

/**
 * Two tokens that the wallet already knows. Ids of their own keep them apart from those of
 * named(), so "GARDEN." is a stranger beside garden, while garden itself must not be warned of.
 */
const garden = new Asset({ ...named('GARDEN'), id: 'ethereum:garden' });
const lent = new Asset({ ...named('lentUSDC', 'Lent by the gard…'), id: 'ethereum:lent' });

// The last column is the known ticker that the warning has to name, or null where there must be no
// such warning. Most of these tickers look like a known one without being equal to it, so
// comparing plain strings would miss them.
test.each([
  ['another USDT', named('USDT'), 'USDT'],
  ['one in wide letters', named('ｕｓｄｔ'), 'USDT'],
  ['one with Cyrillic letters', named('USD\u0422'), 'USDT'],
  ['one in letters of the Lisu', named('\ua4f4\ua4e2\ua4d3\ua4d4'), 'USDT'],
  ['one in small capitals', named('\u1d1c\ua731\u1d05\u1d04'), 'USDC'],
  ['one with letters of phonetics and strokes', named('\u1d7e\u0282\u0257\u0167'), 'USDT'],
  ['one in mathematical letters', named('\u{1d4e4}\u{1d4e2}\u{1d4d3}\u{1d4d2}'), 'USDC'],
  ['one in letters of the Cherokee', named('\u13cc\u13da\u13a0\u13df'), 'USDC'],
  ['one with small Greek letters', named('\u03c5\u0455\u2202\u03c4'), 'USDT'],
  ['one in boxes', named('\u{1f184}\u{1f182}\u{1f173}\u{1f172}'), 'USDC'],
  ['one with a sign and a digit', named('U$DC 5'), 'USDC'],
  ['one with a mark', named('U\u0301SDT.'), 'USDT'],
  ['one with a small L', named('DAl'), 'DAI'],
  ['one that makes more of each amount', named('000 USDT'), 'USDT'],
  ['the same without a blank', named('OOO.00USDT'), 'USDT'],
  ['one with a full name that is known', named('USD', 'Tether USD'), 'USDT'],
  ['one with a large I in such a name', named('USD', 'Dai StabIecoin'), 'DAI'],
  ['one whose long name begins as that of another one', named('lentUSDT', lent.name), null],
  ['one called like the coin', named('ETH'), 'ETH'],
  ['one with a plus', named('ETH+'), null],
  ['the real one', VerifiedAssets.usdtOnEthereum, null],
  ['one that is known on another chain only', named('TRX'), null],
  ['one with a name of its own', named('PEPE'), null],
  ['one called like a token that somebody has added', named('GARDEN.'), 'GARDEN'],
  ['that one', garden, null],
])('warns of a token that takes a known name: %s', (_, token, namesake) => {
  const requester = { tabId: '', host: 'shop.example', address: contract };
  // The list at the end is what the wallet knows besides its verified assets; without it,
  // "GARDEN." would have no namesake.
  const request = new DappTokenRequest(requester, token, false, [garden, lent]);
  const { container } = render(<EthTokenView request={request} onAnswer={() => {}} />);
  // Undefined when there is no such element, which is what the expectation below asks for if
  // namesake is null.
  const warning = container.querySelector('[data-key="eth_watch_namesake"]')?.textContent;
  expect(warning).toBe(
    namesake
      ? `This is not the ${namesake} that your wallet knows. Anybody can give a token that name.`
      : undefined,
  );
  // The general note and the warning exclude each other: a namesake brings the warning, any other
  // unverified token the note, and the verified USDT neither.
  const isToldInGeneral = container.querySelector('[data-key="eth_watch_any_name"]') !== null;
  expect(isToldInGeneral).toBe(namesake === null && token !== VerifiedAssets.usdtOnEthereum);
});

// The name ZANO is fine for an asset without an unknown id, and PEPE for one with it. It takes
// both, a known name and an unknown id, to be warned.
test.each([
  ['ZANO', contract, true],
  ['ZANO', null, false],
  ['PEPE', contract, false],
  ['GARDEN', contract, true],
])('warns of an asset of Zano called %s, whose unknown id is %s: %s', (ticker, unverifiedId, isWarned) => {
  const received = { amount: '500', ticker, unverifiedId };
  // What is sent is plain ZANO, so a warning can come only from the asset received.
  const send = { amount: '4', ticker: 'ZANO', unverifiedId: null };
  // The three kinds of spending that bring a new asset before the user. They have to agree, hence
  // one expected value for them all.
  const spendings: readonly CompanionSpending[] = [
    { kind: 'whitelistAdd', fullName: ticker, ticker, unverifiedId },
    { kind: 'ionicSwap', send, receive: received, counterparty: '', expires: 0, fee: send },
    { kind: 'swapAccept', send, receive: received },
  ];
  expect(spendings.map(isNamesakeIn)).toEqual(spendings.map(() => isWarned));
});

test('warns of an asset of Zano that only the full name makes look like another', () => {
  // The ticker stays the same in both checks, so the difference in the result comes from the full
  // name.
  const asset = { kind: 'whitelistAdd', ticker: 'USD', unverifiedId: contract } as const;
  expect(isNamesakeIn({ ...asset, fullName: 'Tindral Dollar' })).toBe(true);
  expect(isNamesakeIn({ ...asset, fullName: 'Dollar' })).toBe(false);
});

// The time is in seconds. 1e20 of them lie beyond what a Date can hold and read "Never", as 0
// does. 1,900,000,000 fall on March 17, 2030 in UTC, and the pattern leaves the last digit open
// because the day depends on the time zone.
test.each([
  [0, 'Never'],
  [1e20, 'Never'],
  [1_900_000_000, expect.stringMatching(/^Mar 1\d, 2030/)],
])('tells until when a swap of Zano can be accepted: %s', (expires, text) => {
  const send = { amount: '4', ticker: 'ZANO', unverifiedId: null };
  const offer = { kind: 'ionicSwap', send, receive: send, counterparty: '', expires, fee: send } as const;
  const row = show(offer).querySelector('[data-key="companion_swap_ends"] dd');
  expect(row?.textContent).toEqual(text);
});

/**
 * Searches the container of its own render, so sheets rendered before it in the same test don't
 * count.
 */
function isNamesakeIn(spending: CompanionSpending): boolean {
  return show(spending).querySelector('[data-key="companion_namesake"]') !== null;
}

/**
 * Renders the sheet for one spending in a wallet that knows a GARDEN of its own, which is why that
 * ticker is warned of in the cases above.
 */
function show(spending: CompanionSpending): Element {
  const requester = { tabId: '', host: 'shop.example', address: '' };
  // Somebody has another one of this name.
  const known = [new Asset({ id: 'g', chain: 'zano', ticker: 'GARDEN', name: 'Garden Coin', decimals: 4 })];
  const request = new CompanionSpendRequest(requester, spending, false, known);
  return render(<CompanionSpendView request={request} onAnswer={() => {}} />).container;
}
