/*
 * Shows the scaffold as an address book with an app bar and more cards than a low screen can hold,
 * so that scrolling behind the bar can be seen. The buttons do nothing.
 */
import { BackButton } from '../controls/back_button';
import { IconButton } from '../controls/icon_button';
import { AddIcon } from '../icons/icons';
import { GlassCard } from './glass_card';
import { GlassScaffold } from './glass_scaffold';

/**
 * Spreading the string gives ten one-letter names, 13 in all. They serve as React keys, so they
 * must differ.
 */
const contacts = [
  'Alice',
  'Bob',
  'A contact whose name is much longer than any phone is wide',
  ...'CDEFGHIJKL',
];

export default function AddressBook() {
  return (
    <GlassScaffold
      safeArea
      appBar={
        <header className="app-bar">
          <BackButton viewKey="back" onTap={() => {}} />
          <h1 className="title-large">Address Book</h1>
          <IconButton label="Add contact" icon={AddIcon} onPressed={() => {}} />
        </header>
      }
    >
      <div style={{ display: 'grid', gap: 12, padding: 20 }}>
        {contacts.map((name) => (
          <GlassCard key={name}>{name}</GlassCard>
        ))}
      </div>
    </GlassScaffold>
  );
}
