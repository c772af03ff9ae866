/*
 * Collects the codecs of the cloud backup in a map, so that a section can be looked up by name.
 * The key is the codec's own `name`, the same one that its error messages carry, so the two can't
 * differ. The map keeps the order of the list when it is iterated.
 */
import { assetVisibilitySection, customNodesSection, userTokensSection } from './app_setting_sections';
import { browserSections } from './browser_sections';
import { contactsSection } from './contacts_section';
import { directDepositSection } from './direct_deposit_section';
import { sentRecipientsSection, txNotesSection } from './payment_sections';
import { preferencesSection } from './preferences_section';
import { removedSeedsSection } from './removed_seeds_section';
import type { SectionCodec } from './section_codec';
import { decoySeedsSection, seedsSection } from './seeds_section';
import { swapsSection } from './swaps_section';
import { aliasesSection, assetOrderSection, sharedNotesConfigSection } from './wallet_setting_sections';

/** The sections that a reader knows, by name. Whoever writes a backup writes all of them. */
export type SectionRegistry = ReadonlyMap<string, SectionCodec>;

/**
 * Names must differ within the list: of two codecs with the same name the map keeps only the later
 * one, at the place of the earlier, and nothing is thrown.
 */
export function registryOf(codecs: readonly SectionCodec[]): SectionRegistry {
  return new Map(codecs.map((codec) => [codec.name, codec]));
}

/** Those of the cloud backup. */
export const cloudSections: SectionRegistry = registryOf([
  seedsSection,
  contactsSection,
  txNotesSection,
  sentRecipientsSection,
  swapsSection,
  ...browserSections,
  directDepositSection,
  aliasesSection,
  customNodesSection,
  userTokensSection,
  assetVisibilitySection,
  assetOrderSection,
  sharedNotesConfigSection,
  preferencesSection,
  removedSeedsSection,
  decoySeedsSection,
]);
