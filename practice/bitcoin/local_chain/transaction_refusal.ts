/** A node's word for why it doesn't take a transaction. */
export class TransactionRefusal extends Error {
  override readonly name = 'TransactionRefusal';
}
