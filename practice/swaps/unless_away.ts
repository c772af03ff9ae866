import { EngineRefusal } from '../../host/engines/engine_refusal';

/** Null while a chain's node isn't there: a person may run the node of one chain only, or start it later. */
export async function unlessAway<T>(ask: () => Promise<T>): Promise<T | null> {
  try {
    return await ask();
  } catch (error) {
    if (error instanceof EngineRefusal) {
      return null;
    }
    throw error;
  }
}
