/*
 * Draws random hex ids until one is not yet in the index, which it only reads: the caller has to
 * enter the id there.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import type { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndex } from '#/core/profile/profile_index';
import type { SecretGenerator } from '#/core/security/secret_generator';

export function newProfileId(index: ProfileIndex, { random }: SecretGenerator): ProfileId {
  let id: ProfileId;
  do {
    id = bytesToHex(random(6));
  } while (index.exists(id));
  return id;
}
