import { ed25519 } from '@noble/curves/ed25519.js';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { EngineRefusal } from '../engine_refusal';
import { spendKeyIn } from './practice_address';
import type { WalletKeys } from './wallet_keys';

/** One wallet's side of a swap. Whoever accepts it adds the other side. */
export interface SwapOffer {
  readonly initiator: string;
  /** The only wallet that may accept it; empty for any. */
  readonly destination: string;
  /** Ids of the coins that the initiator gives. They make sure that it is accepted once. */
  readonly coins: readonly string[];
  /** As the request described it. */
  readonly proposal: JsonObject;
}

export function writeSwapOffer(offer: SwapOffer, { spend }: WalletKeys): string {
  const text = writeJson(offer);
  const signature = Buffer.from(ed25519.sign(Buffer.from(text), spend.secret)).toString('hex');
  return Buffer.from(writeJson({ text, signature })).toString('hex');
}

/** Anyone can write such a text: what the initiator didn't sign is refused. */
export function readSwapOffer(hex: string): SwapOffer {
  try {
    const { text, signature } = JSON.parse(Buffer.from(hex, 'hex').toString());
    const offer = parseJson(text) as SwapOffer;
    const key = spendKeyIn(offer.initiator);
    if (
      key &&
      ed25519.verify(Buffer.from(signature, 'hex'), Buffer.from(text), key) &&
      isJsonObject(offer.proposal)
    ) {
      return offer;
    }
  } catch {
    // No offer at all.
  }
  throw new EngineRefusal('this is no valid swap proposal');
}
