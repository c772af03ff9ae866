import {
  type Address,
  createAddressWithSeed,
  getAddressEncoder,
  getProgramDerivedAddress,
} from '@solana/kit';
import { associatedTokenProgram, metadataProgram, stakeProgram, tokenPrograms } from './solana_programs';

const bytesOf = (address: string) => getAddressEncoder().encode(address as Address);

/** Where a wallet's tokens of a mint lie unless somebody wanted it otherwise. */
async function associatedTokenAddress(mint: string, owner: string, program: string): Promise<string> {
  const [address] = await getProgramDerivedAddress({
    programAddress: associatedTokenProgram as Address,
    seeds: [bytesOf(owner), bytesOf(program), bytesOf(mint)],
  });
  return address;
}

/** Where the name of a mint lies that doesn't carry it itself. */
export async function metadataAddress(mint: string): Promise<string> {
  const [address] = await getProgramDerivedAddress({
    programAddress: metadataProgram as Address,
    seeds: ['metadata', bytesOf(metadataProgram), bytesOf(mint)],
  });
  return address;
}

/** The addresses that stakes of one wallet are opened at, so that its phrase alone finds them again. */
export function solanaStakeAddress(wallet: string, number: number): Promise<string> {
  return createAddressWithSeed({
    baseAddress: wallet as Address,
    programAddress: stakeProgram as Address,
    seed: solanaStakeSeed(number),
  });
}

export function solanaStakeSeed(number: number): string {
  return `stake:${number}`;
}

const stakeSeedCount = 20;

/** Computes each address once. */
export class SolanaDerivedAddresses {
  readonly #known = new Map<string, Promise<string>>();

  associated(mint: string, owner: string, program: string): Promise<string> {
    return this.#once(`${owner}/${mint}/${program}`, () => associatedTokenAddress(mint, owner, program));
  }

  /** One for each token program, in their order. */
  associatedOfBoth(mint: string, owner: string): Promise<readonly string[]> {
    return Promise.all(tokenPrograms.map((program) => this.associated(mint, owner, program)));
  }

  stakeSeeds(wallet: string, count = stakeSeedCount): Promise<readonly string[]> {
    return Promise.all(
      Array.from({ length: count }, (_, number) =>
        this.#once(`${wallet}/${number}`, () => solanaStakeAddress(wallet, number)),
      ),
    );
  }

  #once(key: string, derive: () => Promise<string>): Promise<string> {
    const address = this.#known.get(key) ?? derive();
    this.#known.set(key, address);
    return address;
  }
}
