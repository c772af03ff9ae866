/*
 * Turns the simulation recorded in a sample into what the wallet reads from a node.
 */
import {
  readSolanaDappSimulation,
  type SolanaDappSimulation,
} from '#/core/wallet/solana/dapp/solana_dapp_simulation';
import type vectors from './web_app_solana.json';

export type SolanaSample = (typeof vectors.transactions)[number];

/** What the node says to a page's transaction. */
export function solanaTrialOf({ blockhashValid = true, simulation }: SolanaSample): {
  blockhashValid: boolean;
  simulation: SolanaDappSimulation;
} {
  // A sample without a simulation is for tests that end before the node is asked.
  if (!simulation) {
    throw new Error('the node would be asked');
  }
  // One list of entries gives both the accounts and `watched`, so they match by position.
  const accounts = Object.entries(simulation.accounts);
  const answer = { ...simulation, accounts: accounts.map(([, account]) => account) };
  const watched = accounts.map(([address]) => address);
  return { blockhashValid, simulation: readSolanaDappSimulation(answer, watched) };
}
