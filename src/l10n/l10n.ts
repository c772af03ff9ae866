import type { AppLocalizations } from './app_localizations';
import { AppLocalizationsEn } from './app_localizations_en';

/** The catalogue of the whole app: its screens are English on every device. */
export const l10n: AppLocalizations = new AppLocalizationsEn();
