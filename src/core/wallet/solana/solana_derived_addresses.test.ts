import { expect, test } from 'vitest';
import { metadataAddress, SolanaDerivedAddresses } from './solana_derived_addresses';
import vectors from './testing/solana_addresses.json';

test('addresses lie where other wallets look for them', async () => {
  const addresses = new SolanaDerivedAddresses();
  const { associated, metadata, owner, stakeSeeds } = vectors;
  for (const { address, mint, program } of associated) {
    expect(await addresses.associated(mint, owner, program)).toBe(address);
  }
  for (const { address, mint } of metadata) {
    expect(await metadataAddress(mint)).toBe(address);
  }
  const seeded = await addresses.stakeSeeds(owner);
  expect(seeded).toHaveLength(20);
  for (const { address, seed } of stakeSeeds) {
    expect(seeded[Number(seed.replace('stake:', ''))]).toBe(address);
  }
});
