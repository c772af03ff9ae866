import { normalizeAlias } from '#/core/address/alias_format';

interface EnteredRecipient {
  /** As typed: an address, or an alias after "@". */
  readonly destination: string;
  readonly resolvedAliasName: string | null;
  readonly resolvedAliasAddress: string | null;
}

/** The address to pay to. Null for an alias whose own address isn't known, whatever was found for another one. */
export function resolveSendDestination({
  destination,
  resolvedAliasName,
  resolvedAliasAddress,
}: EnteredRecipient): string | null {
  const typed = destination.trim();
  if (!typed.startsWith('@')) {
    return typed;
  }
  return resolvedAliasName === normalizeAlias(typed) ? resolvedAliasAddress || null : null;
}
