import { expect, test } from 'vitest';
import { systemProgram, tokenProgram } from '../solana_programs';
import type { SolanaSendPlan, SolanaTokenTransfer } from './solana_send_plan';
import { solanaSendRefusal } from './solana_send_refusals';

const source = { account: systemProgram, amount: 1n, fee: 0n };
const token: SolanaTokenTransfer = {
  kind: 'token',
  mint: systemProgram,
  program: tokenProgram,
  decimals: 6,
  sources: [source, source],
  destination: systemProgram,
  openFor: systemProgram,
  withFee: false,
};
const solPlan: SolanaSendPlan = {
  payment: { kind: 'sol', recipient: systemProgram, lamports: 1n },
  references: [],
  memo: null,
};
const noSol = 'Not enough SOL for this amount plus the network fee';
const noTokens = 'Not enough of the token for this amount';
const noDeposit = "Not enough SOL to open the recipient's account";
const failedAt = (place: number, code = 1) => ({ InstructionError: [place, { Custom: code }] });

test.each([
  ['the payment', solPlan, failedAt(2), noSol],
  ['the payment after a memo', { ...solPlan, memo: 'Tea' }, failedAt(3), noSol],
  ['something else', solPlan, failedAt(3), 'The Solana network refused the send: {"InstructionError":[3,'],
  ['the last of two debits', { ...solPlan, payment: token, memo: 'Tea' }, failedAt(5), noTokens],
  ['the opening', { ...solPlan, payment: token }, failedAt(2), noDeposit],
  [
    'the first debit',
    { ...solPlan, payment: { ...token, openFor: null } },
    failedAt(2),
    'The Solana network refused the send',
  ],
  ['the fee', solPlan, 'AccountNotFound', noSol],
  ['the fee of a token', { ...solPlan, payment: token }, 'InsufficientFundsForFee', 'Not enough SOL to pay'],
  ['the rest', solPlan, { InsufficientFundsForRent: { account_index: 0 } }, 'less than the 890880 lamports'],
  [
    'a first payment',
    solPlan,
    { InsufficientFundsForRent: { account_index: 1 } },
    'at least 890880 lamports',
  ],
  ['the account', solPlan, 'InvalidAccountForFee', 'can no longer pay fees'],
])('the network has something against %s', (_case, plan, error, message) => {
  expect(solanaSendRefusal(error, plan, 890_880n).message).toContain(message);
});
