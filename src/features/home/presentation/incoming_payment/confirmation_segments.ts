import type { ArrivalProgress } from '#/core/sync/arrival_progress';

interface ConfirmationSegment {
  /** How many confirmations it stands for. */
  readonly span: number;
  /** From 0 to 1. */
  readonly filled: number;
  /** The confirmation that comes next. */
  readonly isNext: boolean;
  /** Something else begins here: what comes before makes the money spendable, this makes it final. */
  readonly isApart: boolean;
}

const mostSingleSegments = 12;

/** One segment for each confirmation, or one for each goal where those would be too many. */
export function confirmationSegments({
  blocksToFinal,
  finalAt,
  spendableAt,
}: ArrivalProgress): readonly ConfirmationSegment[] {
  const done = finalAt - blocksToFinal;
  if (finalAt <= mostSingleSegments) {
    return Array.from({ length: finalAt }, (_, index) => ({
      span: 1,
      filled: index < done ? 1 : 0,
      isNext: index === done,
      isApart: index === spendableAt && index > 0,
    }));
  }
  const isSplit = spendableAt > 0 && spendableAt < finalAt;
  const starts = isSplit ? [0, spendableAt] : [0];
  return starts.map((start, index) => {
    const span = (starts[index + 1] ?? finalAt) - start;
    return {
      span,
      filled: Math.min(Math.max((done - start) / span, 0), 1),
      isNext: false,
      isApart: start > 0,
    };
  });
}
