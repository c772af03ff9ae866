/*
 * Asks Ethereum contracts for their state and turns the raw ABI answers into numbers, null or an
 * exception. The caller supplies the router's address, but the vault's address is learned from the
 * router, so the preflight needs two rounds of calls. A failed call throws through to the caller,
 * except at the price feed, where it becomes null. Nothing is kept between calls, so each answer
 * is as fresh as its question.
 */
import { etherPriceFeed } from '#/config/deployment';
import { ServerException } from '#/core/error/exceptions';
import { TransactionException } from '#/core/error/transaction_errors';
import { AppLogger } from '#/core/utils/logger';
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { erc20AllowanceCallData, erc20BalanceOfCallData } from '#/core/wallet/accounts/erc20_call_data';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { addressIn, wordAt } from '../abi_words';
import { routerQuestions } from './ethereum_router_calls';

/**
 * Ninety minutes. A price of exactly this age still counts.
 */
const oldestPriceSeconds = 5_400;

/** What the chain itself says about a deposit into the bridge's router. */
export class EthereumBridgeRouter {
  readonly #wallet: Pick<EvmWallet, 'callContract'>;
  readonly #router: string;

  constructor(wallet: Pick<EvmWallet, 'callContract'>, router: string) {
    this.#wallet = wallet;
    this.#router = router;
  }

  /** Throws when the bridge takes nothing now. Gives the largest note that it takes; null when it has no limit. */
  async preflight(): Promise<bigint | null> {
    // The vault can only be asked once its address is known, so these two calls run together and
    // the next two wait for them.
    const [paused, vaultAnswer] = await Promise.all([
      this.#ask(this.#router, routerQuestions.paused),
      this.#ask(this.#router, routerQuestions.vault),
    ]);
    if (decodeAbiUint(paused)) {
      throw new TransactionException('Bridge deposits are paused right now — try again later');
    }
    const vault = addressIn(vaultAnswer);
    if (!vault) {
      throw new ServerException('The bridge router did not answer its vault');
    }
    const [isAuthorized, mostBytes] = await Promise.all([
      this.#ask(vault, routerQuestions.authorizedDepositors(this.#router)),
      this.#ask(vault, routerQuestions.maxPayloadBytes),
    ]);
    // Zero and an answer that does not decode both count as a refusal.
    if (!decodeAbiUint(isAuthorized)) {
      throw new TransactionException(
        'The bridge vault does not currently accept deposits from its router — try again later',
      );
    }
    return decodeAbiUint(mostBytes);
  }

  async allowance(token: string, owner: string): Promise<bigint> {
    // An answer that does not decode counts as no allowance, so the caller approves first instead
    // of sending a deposit that could not draw its tokens.
    return decodeAbiUint(await this.#ask(token, erc20AllowanceCallData(owner, this.#router))) ?? 0n;
  }

  /** Null: nobody can tell. */
  async balance(token: string, owner: string): Promise<bigint | null> {
    return decodeAbiUint(await this.#ask(token, erc20BalanceOfCallData(owner)));
  }

  /** What so much wei is worth in USDC. Null: the market's price is unknown or old. */
  async marketUsdcValue(wei: bigint, now: number): Promise<bigint | null> {
    let answer: string;
    try {
      answer = await this.#ask(etherPriceFeed, routerQuestions.latestRoundData);
    } catch (error) {
      AppLogger.w(`ETH/USD price unreadable, so the ETH deposit floor is not checked against it: ${error}`);
      return null;
    }
    // Words are counted from 0: the price is the second, the time of its update in seconds the
    // fourth.
    const price = wordAt(answer, 1);
    const updatedAt = wordAt(answer, 3);
    // A price below 0 has its highest bit set.
    if (!price || price >> 255n || updatedAt === null) {
      return null;
    }
    const age = Math.trunc(now / 1000) - Number(updatedAt);
    if (age > oldestPriceSeconds) {
      AppLogger.w(
        `ETH/USD price is ${Math.trunc(age / 60)} min old, so the ETH deposit floor is not checked against it`,
      );
      return null;
    }
    // Wei has 18 decimals, the price 8 and USDC 6, hence 18 + 8 - 6 = 20. One ether at 2,500
    // dollars is 10^18 * 250,000,000,000 / 10^20 = 2,500,000,000, which is 2,500 USDC.
    return (wei * price) / 10n ** 20n;
  }

  #ask(to: string, data: string): Promise<string> {
    return this.#wallet.callContract({ to, data });
  }
}
