// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { DappTokenRequest } from '../../frame/provider_requests';
import { CompanionSpendRequest } from '../../zano/companion_requests';
import { EthTokenView } from './ethereum/eth_common_views';
import { CompanionSpendView } from './zano/companion_spend_view';

afterEach(cleanup);

const contract = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
const named = (ticker: string, chain = 'ethereum') =>
  new Asset({ id: `${chain}:${contract.toLowerCase()}`, ticker, name: ticker, decimals: 6, chain, contract });

test.each([
  ['another USDT', named('USDT'), true],
  ['one in wide letters', named('ｕｓｄｔ'), true],
  ['one with Cyrillic letters', named('USD\u0422'), true],
  ['one with a mark', named('U\u0301SDT.'), true],
  ['one with a small L', named('DAl'), true],
  ['one called like the coin', named('ETH'), true],
  ['one with a plus', named('ETH+'), false],
  ['the real one', VerifiedAssets.usdtOnEthereum, false],
  ['one that is known on another chain only', named('TRX'), false],
  ['one with a name of its own', named('PEPE'), false],
])('warns of a token that takes a known name: %s', (_, token, isWarned) => {
  const request = new DappTokenRequest({ tabId: '', host: 'shop.example', address: contract }, token);
  const { container } = render(<EthTokenView request={request} onAnswer={() => {}} />);
  const warning = container.querySelector('[data-key="eth_watch_namesake"]')?.textContent;
  expect(warning).toBe(
    isWarned
      ? `This is not the ${token.ticker} that your wallet knows. Anybody can give a token that name.`
      : undefined,
  );
});

test.each([
  ['ZANO', contract, true],
  ['ZANO', null, false],
  ['PEPE', contract, false],
])('warns of an asset of Zano called %s, whose unknown id is %s: %s', (ticker, unverifiedId, isWarned) => {
  const request = new CompanionSpendRequest(
    { tabId: '', host: 'shop.example', address: '' },
    { kind: 'whitelistAdd', fullName: ticker, ticker, unverifiedId },
  );
  const { container } = render(<CompanionSpendView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('[data-key="companion_namesake"]') !== null).toBe(isWarned);
});
