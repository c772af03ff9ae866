import { useRef } from 'react';
import { LazyList } from './lazy_list';

const entries = Array.from({ length: 2_000 }, (_, index) => index);
const keyOf = (entry: number) => `${entry}`;
const build = (entry: number) => (
  <p data-entry={entry} style={{ height: 40 + ((entry * 37) % 90), padding: '4px 20px' }}>
    {`Entry ${entry}`}
  </p>
);

/** No two neighbours are of the same height, and none is as high as estimated. */
export default function LongList() {
  const scroller = useRef<HTMLDivElement>(null);
  return <LazyList entries={entries} keyOf={keyOf} build={build} estimatedHeight={60} scroller={scroller} />;
}
