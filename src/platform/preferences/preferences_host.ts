export type PreferenceEntry =
  | { readonly kind: 'bool'; readonly value: boolean }
  | { readonly kind: 'int' | 'double'; readonly value: number }
  | { readonly kind: 'string'; readonly value: string }
  | { readonly kind: 'stringList'; readonly value: readonly string[] };

export interface PreferencesHost {
  load(): Promise<Map<string, PreferenceEntry>>;
  /** Resolves when the change is durable. A null entry removes the key. */
  write(key: string, entry: PreferenceEntry | null): Promise<void>;
}
