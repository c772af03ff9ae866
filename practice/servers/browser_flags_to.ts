import { createHash, X509Certificate } from 'node:crypto';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';

/** For a browser that finds a server of this machine by these names, and trusts it. */
export function browserFlagsTo(
  address: string,
  names: readonly string[],
  { cert }: IssuedCertificate,
): readonly string[] {
  const key = new X509Certificate(cert).publicKey.export({ type: 'spki', format: 'der' });
  return [
    `--host-resolver-rules=${names.map((name) => `MAP ${name}:443 ${address}`).join(',')}`,
    `--ignore-certificate-errors-spki-list=${createHash('sha256').update(key).digest('base64')}`,
  ];
}
