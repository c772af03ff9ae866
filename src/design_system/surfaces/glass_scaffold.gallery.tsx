import { AddIcon, ChevronLeftIcon } from '../icons/icons';
import { GlassCard } from './glass_card';
import { GlassScaffold } from './glass_scaffold';

const contacts = [
  'Alice',
  'Bob',
  'A contact whose name is much longer than any phone is wide',
  ...'CDEFGHIJKL',
];

function BarButton({ label, icon: ButtonIcon }: { label: string; icon: typeof AddIcon }) {
  return (
    <button type="button" className="icon-button" aria-label={label} data-ripple>
      <ButtonIcon />
    </button>
  );
}

export default function AddressBook() {
  return (
    <GlassScaffold
      safeArea
      appBar={
        <header className="app-bar">
          <BarButton label="Back" icon={ChevronLeftIcon} />
          <h1 className="title-large">Address Book</h1>
          <BarButton label="Add contact" icon={AddIcon} />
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
