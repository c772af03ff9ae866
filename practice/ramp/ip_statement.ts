/*
 * Signs an IP address together with an expiry five minutes ahead, in Unix seconds. The key is made
 * anew when the module loads, so a signature holds only within the process that gave it.
 */
import { createHmac, randomBytes } from 'node:crypto';
import type { IpAttestation } from '#/features/ramp/data/ip_observer_client';

/** The observer and the proxy have it, and nobody else. */
const key = randomBytes(32);

const signatureOf = ({ exp, ip }: Omit<IpAttestation, 'sig'>) =>
  createHmac('sha256', key).update(`${ip} ${exp}`).digest('hex');

export function signIp(ip: string): IpAttestation {
  const content = { ip, exp: Math.floor(Date.now() / 1000) + 300 };
  return { ...content, sig: signatureOf(content) };
}

export const isGenuine = (statement: IpAttestation) => statement.sig === signatureOf(statement);
