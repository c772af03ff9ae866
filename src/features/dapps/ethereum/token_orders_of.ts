/*
 * Turns the effect of a signature into token intents and tells whether they are all of it. A call
 * is decoded and gives one order at most. For other effects, gifts of one token are summed first,
 * then matched with the wallet's tokens by asset id, and those that match are put in front.
 */
import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { decodeEthCalldata, type EthTokenIntent } from './decode_eth_calldata';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import type { Gift, SignatureEffect } from './signature_effect';

interface TokenOrders {
  /** Each token once. Those that the wallet knows come first, because a page chooses their order. */
  readonly orders: readonly EthTokenIntent[];
  /** Nothing but these can come of the signature. */
  readonly isWhole: boolean;
}

/** Which tokens whoever has a signature can take or send. */
export function tokenOrdersOf(effect: SignatureEffect, tokens: readonly Asset[]): TokenOrders {
  const { isPart = false } = effect;
  if (effect.kind === 'call') {
    const call = decodeEthCalldata(effect.data, effect.to, tokens, 0n, effect.from);
    // A call that decodes to anything else leaves no order, and an empty list is never whole.
    const orders = call.kind === 'tokenTransfer' || call.kind === 'tokenApprove' ? [call] : [];
    return { orders, isWhole: orders.length > 0 && !isPart };
  }
  const { canPose = false, gifts, kind, party } = effect;
  const orders = together(gifts).map(({ amount, pieces = null, token: to }): EthTokenIntent => {
    const token = tokens.find(({ id }) => id === erc20AssetId(to)) ?? null;
    // Judged by the sum, so that several smaller gifts of one token count together.
    const unlimited = isEffectivelyUnlimitedAllowance(amount);
    return kind === 'payment'
      ? { kind: 'tokenTransfer', to, recipient: party, amount, token }
      : {
          kind: 'tokenApprove',
          to,
          spender: party,
          allowance: amount,
          pieces,
          adds: kind === 'once',
          unlimited,
          token,
        };
  });
  const [known, others] = [orders.filter(({ token }) => token), orders.filter(({ token }) => !token)];
  // With "canPose", a single token that the wallet doesn't know is enough to make this false.
  const isWhole = orders.length > 0 && !isPart && !(canPose && others.length > 0);
  return { orders: [...known, ...others], isWhole };
}

function together(gifts: readonly Gift[]): readonly Gift[] {
  const sums = new Map<string, Gift>();
  for (const gift of gifts) {
    const earlier = sums.get(gift.token);
    // Gifts of 2 and 3 pieces give a count of 5 without a number, as one number can't stand for
    // both. Once a gift without pieces is among them, the sum has none either, whatever follows.
    const count = (earlier?.pieces?.count ?? 0n) + (gift.pieces?.count ?? 0n);
    const sum = earlier && {
      ...gift,
      amount: earlier.amount + gift.amount,
      pieces: earlier.pieces && gift.pieces ? { count, number: null } : null,
    };
    // A token's only gift stays as it is, with its number.
    sums.set(gift.token, sum ?? gift);
  }
  return [...sums.values()];
}
