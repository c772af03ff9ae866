import { token } from '#/toolkit/locator';
import type { SeedCaptureService } from './seed_capture_service';

/** In a file of its own: each change of profile asks for the service, and must not load it. */
export const seedCaptureServiceToken = token<SeedCaptureService>('SeedCaptureService');
