import { BroadcastStream, type Stream } from './stream';

/** The stream with a memory: each listener first gets the value of the moment in which it begins to listen. */
export function startingWith<T>(current: () => T, changes: Stream<T>): Stream<T> {
  return {
    listen(onValue, onDone) {
      const first = new BroadcastStream<T>();
      const cancelFirst = first.listen(onValue);
      first.emit(current());
      const cancelChanges = changes.listen(onValue, onDone);
      return () => {
        cancelFirst();
        cancelChanges();
      };
    },
  };
}
