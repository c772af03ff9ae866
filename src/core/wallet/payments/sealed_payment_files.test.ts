import { expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { SecretGenerator } from '../../security/secret_generator';
import { SealedPaymentFiles } from './sealed_payment_files';

const path = '/support/wallet_1.payments.json';

test.each([new SecretGenerator().walletPassword(), 'a password of a person'])(
  'what is written opens with its password alone, and shows nothing',
  async (password) => {
    const files = new FakeFileSystem();
    const sealed = new SealedPaymentFiles(files, password);
    expect(await sealed.exists(path)).toBe(false);
    await sealed.writeText(path, '[{"order":"a payee"}]');
    expect(await sealed.exists(path)).toBe(true);
    expect(await sealed.readText(path)).toBe('[{"order":"a payee"}]');
    expect(await files.readText(path)).not.toContain('payee');
    await expect(new SealedPaymentFiles(files, 'another').readText(path)).rejects.toThrow();
  },
);
