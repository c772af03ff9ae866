import { normalizeAlias } from '#/core/address/alias_format';

/** What a row can be found by. Absent texts are empty. */
export interface SearchableRow {
  readonly txId: string;
  readonly recipientAddress: string;
  readonly recipientAlias: string;
  readonly contactLabel: string;
  readonly note: string;
}

/** Whether one of the texts contains the query, in whatever case, or the alias "@query". Any row fits a blank one. */
export function historyRowMatches(query: string, row: SearchableRow): boolean {
  const wanted = normalizeAlias(query);
  const { txId, recipientAddress, recipientAlias, contactLabel, note } = row;
  return [txId, recipientAddress, recipientAlias, contactLabel, note].some((text) =>
    text.toLowerCase().includes(wanted),
  );
}
