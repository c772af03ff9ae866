/** What a practice engine or node answers to a request that it doesn't carry out: nothing was changed or sent. */
export class EngineRefusal extends Error {
  override readonly name = 'EngineRefusal';
}
