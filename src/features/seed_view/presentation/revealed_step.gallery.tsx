/*
 * Shows the revealed step with each of its sections at once. Local state holds which fields are
 * revealed, so the eyes work, while copying the phrase reports to nobody.
 */
import { useState } from 'react';
import { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { RevealedStep } from './revealed_step';
import { type SecretField, ViewSeedState } from './view_seed_state';

/**
 * Fills each field that RevealedStep tests, even the watch-only note beside a spend key. The seed
 * is 23 times "zoo" and one "vote", 24 words.
 */
const material = new WalletKeyMaterial({
  seed: `${'zoo '.repeat(23)}vote`,
  passphrase: 'hunter2',
  secretViewKey: `uview1${'qpzry9x8gf2tvdw0'.repeat(16)}`,
  publicViewKey: '5b'.repeat(32),
  secretSpendKey: '7c'.repeat(32),
  publicSpendKey: '9d'.repeat(32),
  derivation: 'BIP84 · Native SegWit (bc1q…)',
  isWatchOnly: true,
  viewKeyKind: 'unifiedFullViewingKey',
  restoreHeight: 3_012_345,
});

/** All that any wallet can have. */
export default function Secrets() {
  const [revealed, setRevealed] = useState<ReadonlySet<SecretField>>(new Set());
  const toggle = (field: SecretField) => {
    const others = [...revealed].filter((other) => other !== field);
    // A new set each time: React compares by identity and would skip the render if the old one
    // were changed in place.
    setRevealed(new Set(revealed.has(field) ? others : [...others, field]));
  };
  return (
    <GlassScaffold safeArea>
      <RevealedStep
        state={ViewSeedState.initial.copyWith({ status: 'revealed', material, revealed })}
        onToggle={toggle}
        onPhraseCopied={() => {}}
      />
    </GlassScaffold>
  );
}
