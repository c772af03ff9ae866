/*
 * Sets up a local Solana chain and returns the handles with which a payment run opens wallets,
 * builds payments, mines and checks balances. All of them work on the one chain, clock and node
 * made at the start. The troubles spoil that node by changing its state or its handlers, so they
 * last beyond the call that starts them, and `heal` ends them.
 */
import { type Address, address } from '@solana/kit';
import { findAssociatedTokenPda, getTokenDecoder } from '@solana-program/token-2022';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import type { SolanaWallet } from '#/core/wallet/solana/solana_wallet';
import { oneSol, sol, startSolanaWorld, usdc } from '#/core/wallet/solana/testing/solana_world';
import { RpcError } from '../../practice/servers/json_rpc';
import { illNode } from './ill_node';
import { amountOf, type PaymentWorld } from './payment_world';

const send = 'sendTransaction';
const blockMs = 400;

export async function startSolanaPayments(): Promise<PaymentWorld<SolanaWallet>> {
  const world = await startSolanaWorld();
  const { chain, clock, node } = world;
  // Kept before anything replaces the handler, so that the last trouble below passes payments to
  // this one even when it is started twice.
  const take = node.methods[send];
  const { cure, loseAnswersTo, troubles } = illNode(node, [send, send, send, 'getSignatureStatuses']);
  const accountOf = (owner: Address) => chain.accountAt(owner, chain.slot);
  // Adds lamports and USDC units into one number, so a payment of n units raises it by n in either
  // asset. A missing token account counts as 0.
  const has = async (owner: Address) => {
    const mint = accountOf(address(usdc.contract ?? ''));
    const tokenProgram = mint.exists ? mint.programAddress : owner;
    const [tokens] = await findAssociatedTokenPda({ mint: mint.address, owner, tokenProgram });
    const account = accountOf(tokens);
    return chain.balanceOf(owner) + (account.exists ? getTokenDecoder().decode(account.data).amount : 0n);
  };
  return {
    chain,
    clock,
    amount: oneSol,
    finalAfter: 230,
    walletAt: world.walletAt,
    async fund(wallet) {
      const owner = await wallet.getAddress();
      chain.pay(owner, 50n * oneSol);
      await chain.mint(usdc.contract ?? '', owner, 50n * oneSol);
    },
    kill: world.killApp,
    sync: (wallet) => wallet.syncNow(),
    async mine(blocks) {
      chain.mine(blocks);
      clock.advance(blockMs * blocks);
    },
    payee: async () => unusedSolanaAddress(),
    // The payee's 21st character picks the asset, so building again for the same payee keeps it:
    // "B" is 66, divisible by 3, and gives USDC; "A" is 65 and gives SOL.
    build: (wallet, destination, amount, terms) =>
      wallet.buildRatePricedTransfer({
        ...amountOf(amount),
        ...terms,
        asset: destination.charCodeAt(20) % 3 === 0 ? usdc : sol,
        destination,
      }),
    received: (payee) => has(address(payee)),
    held: async (wallet) => has(address(await wallet.getAddress())),
    loseAnswers: () => loseAnswersTo(send),
    troubles: [
      ...troubles,
      [
        'a node that drops what it takes',
        () => {
          node.dropsTransactions = true;
        },
      ],
      [
        'a node that takes a payment and denies it',
        () => {
          node.methods[send] = (params) => {
            take?.(params);
            throw new RpcError(-32002, 'Blockhash not found', { err: 'BlockhashNotFound' });
          };
        },
      ],
    ],
    async heal() {
      cure();
      // This flag is set here and not by `illNode`, so it is reset here too.
      node.dropsTransactions = false;
    },
  };
}
