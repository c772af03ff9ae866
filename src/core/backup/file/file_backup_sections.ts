import { removedSeedsSection } from '../format/sections/removed_seeds_section';
import { cloudSections, registryOf, type SectionRegistry } from '../format/sections/section_registry';
import { decoySeedsSection } from '../format/sections/seeds_section';

const leftOut: ReadonlySet<string> = new Set([removedSeedsSection.name, decoySeedsSection.name]);

/** What a file holds: it says nothing of removed wallets, nor of decoys. */
export const fileBackupSections: SectionRegistry = registryOf(
  [...cloudSections.values()].filter(({ name }) => !leftOut.has(name)),
);
