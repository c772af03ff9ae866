/*
 * Stages a payment of tokens. The chain is read once, and from that reading come the mint, the
 * receiving account and the accounts to take from; then the payment is priced. Two balances are
 * kept apart: `tokenDebits` sees to it that there are enough tokens, `priceTokenTransfer` that
 * there is enough SOL for the fee and for an account that has to be opened. The receiver must be
 * known before the sources are chosen, because it is part of the message whose length limits them.
 */
import type { Asset } from '../../../assets/asset';
import { NativeFeeShortfallException } from '../../../error/native_fee_shortfall';
import { SendBlockedException } from '../../../error/send_blocked';
import { TransactionException } from '../../../error/transaction_errors';
import { AppLogger } from '../../../utils/logger';
import { requireDecimals } from '../../accounts/require_decimals';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { lamportsInFlight, tokensInFlight } from '../state/solana_holdings';
import { SolanaMint } from '../tokens/solana_mint';
import { transferFeeOn } from '../tokens/solana_transfer_fee';
import type { TokenSendSource } from '../tokens/token_send_sources';
import { priceSolanaSend } from './price_solana_send';
import { quoteSolanaFee, signatureFee, startPricing } from './solana_fees';
import { isSolanaSendShortEnough } from './solana_send_message';
import type { SolanaSendPlan, SolanaTokenTransfer } from './solana_send_plan';
import { sol } from './solana_send_refusals';
import type { SolanaSendOrder, StagedSolanaSend } from './staged_solana_send';
import { tokenDebits } from './token_debits';
import { tokenDestination } from './token_destination';
import { readTokenTransferChain, type TokenTransferChain } from './token_transfer_chain';

/** For a fee that can only be guessed, because the payment can't be tried out. */
const usualUnits = 60_000;
/** Bytes that every account is charged for beyond its data. */
const accountOverhead = 128n;

export async function stageTokenTransfer(
  access: SolanaAccess,
  mintAddress: string,
  order: SolanaSendOrder,
): Promise<StagedSolanaSend> {
  const { asset, memo, recipient, references } = order;
  const state = access.state();
  const rpc = await access.rpc();
  // Left running while the chain is read; it is awaited where a price is needed.
  const pricing = startPricing(access, [state.address, recipient, mintAddress]);
  const chain = await readTokenTransferChain(access, rpc, mintAddress, recipient);
  const mint = sendableMint(chain.mintValue, asset);
  const { program } = mint;
  // `prefunded` matters only for the price, so it is split off and stays out of the payment.
  const { prefunded, ...receiver } = tokenDestination(chain, order, { mint: mintAddress, program });
  const transferFee = mint.transferFeeAt(chain.epoch);
  // A function, because the payment is built for each set of sources that is tested for length and
  // once more for the final one.
  const paymentFrom = (sources: readonly TokenSendSource[]): SolanaTokenTransfer => ({
    kind: 'token',
    mint: mintAddress,
    program,
    decimals: mint.decimals,
    // The token takes its fee from each account's part, rounded up each time.
    sources: sources.map((source) => ({
      ...source,
      fee: transferFee ? transferFeeOn(transferFee, source.amount) : 0n,
    })),
    ...receiver,
    withFee: mint.hasTransferFee,
  });
  const planFor = (payment: SolanaTokenTransfer) => ({ payment, references, memo });
  // The amount may differ from the order's: a sweep works it out from the accounts, and takes less
  // when they don't all fit.
  const { amount, sources } = tokenDebits(chain.held, order, {
    inFlight: tokensInFlight(state, asset.id),
    preferred: await access.addresses.associated(mintAddress, state.address, program),
    // Receiver, references and memo are part of the message measured here, so the more they need,
    // the fewer sources fit.
    fits: (some) => isSolanaSendShortEnough(state.address, planFor(paymentFrom(some))),
  });
  const payment = paymentFrom(sources);
  // Added up from the parts, as rounding makes a difference: at 1%, two parts of 150 units lose 2
  // each, 4 in all, where 300 at once would lose 3. The recipient then gets 296.
  const withheld = payment.sources.reduce((sum, { fee }) => sum + fee, 0n);
  const plan = planFor(payment);
  const costs = await priceTokenTransfer(access, rpc, {
    asset,
    chain,
    mint,
    payment,
    plan,
    prefunded,
    pricing,
  });
  // Counts and costs go to the log, but neither an address nor the amount.
  AppLogger.d(
    `Solana staged ${asset.ticker}: ${sources.length} source(s), opens=${receiver.openFor !== null} setup=${costs.setup} fee=${costs.fee} withheld=${withheld} toSelf=${recipient === state.address}`,
  );
  return {
    asset,
    to: recipient,
    amount,
    recipientGets: withheld > 0n ? amount - withheld : null,
    plan,
    ...costs,
  };
}

/**
 * Refuses a value that isn't a mint, and then a mint with a `sendBlock`, which serves both as part
 * of the message and as the reason.
 */
function sendableMint(value: unknown, asset: Asset): SolanaMint {
  const { ticker } = asset;
  const mint = SolanaMint.fromValue(value);
  if (!mint) {
    throw new TransactionException(`${ticker} is not a token on Solana mainnet`);
  }
  requireDecimals(asset, mint.decimals);
  if (mint.sendBlock) {
    throw new SendBlockedException(`${ticker} can't be sent: ${mint.sendBlock}`, mint.sendBlock);
  }
  return mint;
}

interface TokenTransferToPrice {
  readonly asset: Asset;
  readonly chain: TokenTransferChain;
  readonly mint: SolanaMint;
  readonly payment: SolanaTokenTransfer;
  readonly plan: SolanaSendPlan;
  /** Lamports that lie where the account is opened. */
  readonly prefunded: bigint;
  readonly pricing: Promise<number>;
}

type Costs = Pick<StagedSolanaSend, 'fee' | 'setup' | 'computeUnitLimit' | 'microLamportsPerUnit'>;

/** Throws when the wallet's SOL doesn't cover it. */
async function priceTokenTransfer(
  access: SolanaAccess,
  rpc: SolanaRpc,
  { asset, chain, mint, payment, plan, prefunded, pricing }: TokenTransferToPrice,
): Promise<Costs> {
  // Uses the reading that the payment was built from, so the balance and the rent belong together.
  const { rentMinimum, sender } = chain;
  const state = access.state();
  const opened = payment.openFor === null ? null : payment.destination;
  // The rent minimum is the charge for an account without data, that is for the 128 bytes of
  // overhead alone, so dividing it by 128 gives the price of a byte. With 890_880 that is 6_960,
  // and an account of 165 bytes costs 293 × 6_960 = 2_039_280.
  const minimum = (BigInt(mint.tokenAccountSize) + accountOverhead) * (rentMinimum / accountOverhead);
  // Lamports already at the address count: 1_000_000 there leave 1_039_280 to pay, and 5_000_000
  // leave nothing, never a negative deposit.
  const deposit = opened === null || minimum < prefunded ? 0n : minimum - prefunded;
  const spendable = (sender?.lamports ?? 0n) - lamportsInFlight(state);
  const shortfall = (needed: bigint) =>
    new NativeFeeShortfallException(`Not enough SOL to pay for this ${asset.ticker} send`, sol, needed);
  // Not even the least possible cost is covered, so a trial would be of no use. The amount named
  // is an estimate from `usualUnits`, with the rent minimum added for what has to stay in the
  // wallet.
  if (!sender || spendable < deposit + signatureFee) {
    throw shortfall(quoteSolanaFee(usualUnits, await pricing) + deposit + rentMinimum);
  }
  if (!sender.isPlainWallet) {
    throw new TransactionException(
      'This Solana account was handed to a program by an earlier transaction, so it can no longer pay fees',
    );
  }
  const trial = { payer: state.address, plan, rentMinimum, opened };
  const { costs, openedLamports } = await priceSolanaSend(rpc, trial, pricing);
  const { fee } = costs;
  // What the account held in the trial goes before the computed deposit, less what lay there
  // already. The deposit stands in when the trial tells nothing.
  const setup = opened === null || openedLamports === null ? deposit : openedLamports - prefunded;
  const left = spendable - fee - setup;
  // The wallet may end up with exactly nothing or with at least the rent minimum. The shortfall
  // names the sum that would meet the second.
  if (left < 0n || (left > 0n && left < rentMinimum)) {
    throw shortfall(fee + setup + rentMinimum);
  }
  return { ...costs, setup };
}
