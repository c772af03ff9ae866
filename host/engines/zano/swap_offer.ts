import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { EngineRefusal } from '../engine_refusal';
import { readSignedText, writeSignedText } from './signed_text';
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
  return writeSignedText(writeJson(offer), spend.secret);
}

/** Anyone can write such a text: what the initiator didn't sign is refused. */
export function readSwapOffer(hex: string): SwapOffer {
  const text = readSignedText(hex, (signed) => spendKeyIn((parseJson(signed) as SwapOffer).initiator));
  const offer = text === null ? null : (parseJson(text) as SwapOffer);
  if (!offer || !isJsonObject(offer.proposal)) {
    throw new EngineRefusal('this is no valid swap proposal');
  }
  return offer;
}
