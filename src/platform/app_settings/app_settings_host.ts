/*
 * Gives the host the same settings contract under its own name.
 */
import type { AppSettings } from './app_settings';

export type AppSettingsHost = AppSettings;
