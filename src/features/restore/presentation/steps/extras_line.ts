/*
 * Builds one sentence from section ids, naming those it knows and covering the rest with a single
 * closing entry.
 */
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';

const { others, ...named } = CloudRestoreMessages.extras;

/** "Also restores your contacts and settings." Null: there is nothing more. */
export function extrasLine(sections: readonly string[]): string | null {
  // Walking `named` instead of `sections` fixes the order and ignores duplicates.
  const names = Object.entries(named).flatMap(([section, name]) => (sections.includes(section) ? name : []));
  const isNamed = (section: string) => Object.hasOwn(named, section);
  // `every` holds for an empty list, so no words are left and the result is null.
  const words = sections.every(isNamed) ? names : [...names, others];
  const last = words.at(-1);
  if (last === undefined) {
    return null;
  }
  const first = words.slice(0, -1).join(', ');
  return CloudRestoreMessages.cloudRestoreExtrasLine(
    first ? CloudRestoreMessages.cloudRestoreExtrasJoin(first, last) : last,
  );
}
