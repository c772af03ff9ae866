/*
 * Shows the fields of the design system side by side, one sample for each look or state: plain,
 * filled, in error, disabled, several lines, search and date. The text fields and areas get at
 * most a starting value and keep what is typed themselves. Search and date are controlled, so they
 * take their value from state here and hand changes back to it. Both date samples write to the
 * same state, but only the first one reads it.
 */
import { useState } from 'react';
import { Sample, Samples } from '../gallery/samples';
import { EyeIcon } from '../icons/icons';
import { DateField } from './date_field';
import { SearchField } from './search_field';
import { TextArea } from './text_area';
import { TextField } from './text_field';

/**
 * A date without a time is read as midnight in UTC. It serves as the first date of both date
 * fields and as the value of the second.
 */
const first = new Date('2014-04-18');

export default function Fields() {
  // Null leaves the first date field empty at the start. A date picked in "A chosen date" lands
  // here too, so it shows in the first field while the second keeps its own.
  const [date, setDate] = useState<Date | null>(null);
  const [query, setQuery] = useState('');
  return (
    <Samples>
      <Sample title="One line">
        <TextField label="Wallet name" />
      </Sample>
      <Sample title="Filled, with a button">
        <TextField
          label="Seed passphrase (optional)"
          help="Only if you set one when creating this wallet."
          defaultValue="correct horse battery staple correct horse"
          trailing={
            <button type="button" className="icon-button" aria-label="Hide" data-ripple>
              <EyeIcon size={20} />
            </button>
          }
        />
      </Sample>
      <Sample title="With an error">
        <TextField label="Birthday height" defaultValue="12a" error="Only digits are allowed." />
      </Sample>
      <Sample title="Disabled">
        <TextField label="Wallet name" defaultValue="Everyday wallet" disabled />
      </Sample>
      <Sample title="Several lines">
        <TextArea
          label="Recovery phrase"
          hint="Enter your 12 or 24 words separated by spaces"
          fewestLines={3}
          mostLines={5}
        />
      </Sample>
      <Sample title="Several lines, full, without a label">
        <TextArea fewestLines={1} mostLines={3} defaultValue={'abandon '.repeat(24)} />
      </Sample>
      <Sample title="To search">
        <SearchField hint="Search by name, alias or address" value={query} onChange={setQuery} />
      </Sample>
      <Sample title="A date">
        <DateField label="Wallet creation date" value={date} first={first} onChanged={setDate} />
      </Sample>
      <Sample title="A chosen date">
        <DateField
          label="Wallet creation date"
          help="Speeds up recovery."
          value={first}
          first={first}
          onChanged={setDate}
        />
      </Sample>
    </Samples>
  );
}
