import { letPageDraw } from '#/toolkit/let_page_draw';
import { RecordSet } from '../records/record_set';
import type { SectionCodec } from './section_codec';

const recordsInPiece = 500;

/** The bytes of `codec.encode`, while the page goes on drawing: thousands of notes would hold it up. */
export async function encodeInPieces(codec: SectionCodec, set: RecordSet): Promise<Uint8Array> {
  const { records, schemaVersion } = set;
  if (records.size <= recordsInPiece) {
    return codec.encode(set);
  }
  const sorted = [...records.values()].sort((a, b) => (a.id < b.id ? -1 : 1));
  const [start, end] = ['{"records":[', `],"schemaVersion":${schemaVersion}}`];
  const pieces: Uint8Array[] = [];
  for (let at = 0; at < sorted.length; at += recordsInPiece) {
    pieces.push(codec.encode(new RecordSet(schemaVersion, sorted.slice(at, at + recordsInPiece))));
    await letPageDraw();
  }
  // Each piece but the last one ends in a comma, where the end of the whole stands.
  const frame = start.length + end.length;
  const size = pieces.reduce((sum, { length }) => sum + length - frame + 1, frame - 1);
  const whole = new Uint8Array(size);
  let written = 0;
  const write = (bytes: Uint8Array) => {
    whole.set(bytes, written);
    written += bytes.length;
  };
  const encoder = new TextEncoder();
  write(encoder.encode(start));
  for (const [index, piece] of pieces.entries()) {
    write(piece.subarray(start.length, piece.length - end.length));
    write(encoder.encode(index < pieces.length - 1 ? ',' : end));
    piece.fill(0);
  }
  return whole;
}
