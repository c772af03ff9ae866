/*
 * Checks which sentence the user reads for each kind of staking error. The errors go through
 * `stakingFailureOf` with the native asset of Solana, whose decimals turn the amounts into SOL.
 */
import { expect, test } from 'vitest';
import { NetworkException, ServerException, WalletClosedException } from '#/core/error/exceptions';
import { RentMinimumException } from '#/core/error/rent_minimum';
import { SendBlockedException } from '#/core/error/send_blocked';
import { StakeRefusedException } from '#/core/error/stake_refused';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { sessionStakingAsset } from './session_staking_asset';
import { stakingFailureOf } from './staking_failure_of';

/**
 * Expected for errors of the app that have no sentence of their own.
 */
const general = "The transaction couldn't be completed. Please try again.";

// Amounts are in lamports, a billion to one SOL: 1_500_000_000 reads as 1.5 and 890_880 as
// 0.00089088. The last row is no exception of the app, so its technical text gives way to a
// general apology.
test.each([
  [new StakeRefusedException('', 'belowMinimum', 1_500_000_000n), 'The minimum stake is 1.5 SOL.'],
  [new RentMinimumException('', 'sender', 890_880n), 'Solana wallets must keep at least 0.00089088 SOL'],
  [new BroadcastUncertainException(''), "it's unclear whether this transfer went through"],
  [new NetworkException(''), 'No connection.'],
  [new SendBlockedException('', 'unrecorded'), 'Free some space, then try again.'],
  [new ServerException('', 502), general],
  [new WalletClosedException(''), general],
  [new TypeError('undefined is no function'), 'Something went wrong. Please try again.'],
])('%o is told in plain words', (error, sentence) => {
  expect(stakingFailureOf(error, sessionStakingAsset()).localizedMessage()).toContain(sentence);
});
