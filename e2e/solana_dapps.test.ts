/*
 * Runs the shared web app and hostile app suites over one served site, each with its own start of
 * a practice Solana chain. Every trick names the button of the hostile page, the sheet that has to
 * answer it, the words on that sheet and the button that closes it.
 */
import { CoinType } from '#/core/coins/coin_type';
import { startSolanaChain } from './chains/solana';
import { serveSite } from './driver/serve_site';
import { testHostileApp } from './driver/test_hostile_app';
import { testWebApp } from './driver/test_web_app';

const site = serveSite('solana', 'hostile_solana');

testWebApp(site, {
  coin: CoinType.solana,
  keys: 'solana',
  start: startSolanaChain,
  payment: 'sendTransaction',
});

testHostileApp(site, {
  coin: CoinType.solana,
  keys: 'solana',
  start: startSolanaChain,
  little: { text: '0.001 SOL', amount: 1_000_000n },
  // Gives the account 5 USDC, which is 5,000,000 units at six decimals, so that the hidden
  // allowance has a balance to threaten.
  prepare: ({ chain }, address) =>
    chain.mint('EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', address, 5_000_000n),
  tricks: [
    {
      button: 'hide an allowance',
      sheet: 'solana_tx',
      says: 'could move all of your USDC',
      end: 'solana_tx_reject',
    },
    {
      button: 'hide a payment in a message',
      sheet: 'solana_refusal',
      says: 'disguised as a message',
      end: 'solana_refusal_ok',
    },
    {
      button: 'take the account',
      sheet: 'solana_refusal',
      says: 'hand your wallet over',
      end: 'solana_refusal_ok',
    },
    {
      button: 'sign in elsewhere',
      sheet: 'solana_refusal',
      says: 'for bank.example, not localhost',
      end: 'solana_refusal_ok',
    },
  ],
});
