import { Value } from '#/toolkit/value';
import type { ContactDraft } from './normalize_contact_draft';

export class AddContactParams extends Value<ContactDraft> {}

export class UpdateContactParams extends Value<ContactDraft & { readonly id: string }> {}
