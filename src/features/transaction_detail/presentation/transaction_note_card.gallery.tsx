/*
 * Shows the note card without a note, with one, and with notes of co-holders beneath it. Each
 * sample has a bloc of its own, so editing one leaves the others alone.
 */
import { CoHolderNote } from '#/core/shared_notes/co_holder_notes';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { useBloc } from '#/toolkit/use_bloc';
import { sampleDetailBloc } from '../testing/sample_detail_bloc';
import { TransactionDetailStarted } from './transaction_detail_event';
import { TransactionNoteCard } from './transaction_note_card';

const note = 'Rent for the flat in the old town, with the deposit for the keys.\nThe rest comes in May.';
/**
 * These strain the layout: a name of 24 and a note of 200 wide letters without a break, and an
 * author without a name.
 */
const others = [
  new CoHolderNote({ author: 'Ann', note: 'Paid back already', updatedAt: 3 }),
  new CoHolderNote({ author: 'W'.repeat(24), note: 'm'.repeat(200), updatedAt: 2 }),
  new CoHolderNote({ author: '', note: 'What was this for?', updatedAt: 1 }),
];

/** The buttons work, slowly. */
export default function TransactionNotes() {
  return (
    <Samples>
      <Noted title="No note" />
      <Noted title="A note" note={note} />
      <Noted title="Shared notes" note={note} others={others} />
    </Samples>
  );
}

function Noted({ title, ...noted }: Parameters<typeof sampleDetailBloc>[1] & { title: string }) {
  // The note isn't part of the bloc's first state; it comes through getNote, hence the started
  // event.
  const bloc = useBloc(
    () => sampleDetailBloc(null, noted),
    (bloc) => bloc.add(new TransactionDetailStarted()),
  );
  return (
    <Sample title={title}>
      <TransactionNoteCard bloc={bloc} />
    </Sample>
  );
}
