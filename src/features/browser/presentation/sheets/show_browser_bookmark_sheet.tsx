/*
 * Lets a bookmark be written in a sheet. The opening function picks the title, and the component
 * makes a draft cubit whose state fills the fields, the error and the save button. Typing goes to
 * the cubit and comes back as the values of the fields. Saving submits the draft, and only a
 * result closes the route; without one the sheet stays open.
 */
import { useRef } from 'react';
import { GlassButton } from '#/design_system/controls/glass_button';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import {
  BookmarkDraftCubit,
  type BookmarkDraftOptions,
  type BrowserBookmarkDraft,
} from '../../domain/bookmark_draft_cubit';
import { BrowserTextField } from '../parts/browser_text_field';
import { BookmarkPreview } from './bookmark_preview';
import styles from './browser_sheet.module.css';

/** Lets the user write a new bookmark, or change one. Resolves with null when nothing is to be saved. */
export function showBrowserBookmarkSheet(
  router: Router,
  options: BookmarkDraftOptions,
): Promise<BrowserBookmarkDraft | null> {
  // Only a bookmark to start from makes this an edit. An initialUrl alone is still titled as an
  // addition.
  const title = options.initial ? BrowserMessages.editDApp : BrowserMessages.addDApp;
  return showSheet<BrowserBookmarkDraft>(
    router,
    () => <BrowserBookmarkSheet title={title} options={options} />,
    { label: title, dragHandle: true },
  );
}

export function BrowserBookmarkSheet({ title, options }: { title: string; options: BookmarkDraftOptions }) {
  // The type has to be the one that showSheet is given above, since nothing ties the two together.
  const route = useRoute<BrowserBookmarkDraft>();
  const draft = useBloc(
    () => new BookmarkDraftCubit(options),
    (draft) => draft.start(),
  );
  const { name, url, hasAddressError, isSaving } = useBlocState(draft, (state) => state);
  // The preview is read from the cubit and not from its state, so what is drawn is the preview as
  // it was at the last render.
  const { preview } = draft;
  // BrowserTextField takes no ref, so this one sits on the div around it, and Enter in the name
  // field looks for the input inside.
  const address = useRef<HTMLDivElement>(null);
  // Enter in the address field and the button both come here. The route closes with what submit
  // gave, not with the text of the fields.
  const save = async () => {
    const saved = await draft.submit();
    if (saved) {
      route.close(saved);
    }
  };
  // A single character in either field counts as filled, even a space. The address takes the focus
  // only when neither a bookmark nor an address was given to start with.
  return (
    <KeepsText isFilled={name !== '' || url !== ''}>
      <div className={styles.sheet}>
        <h2 className={styles.title}>{title}</h2>
        <div className={styles.field}>
          <AccentFieldLabel text={BrowserMessages.name} />
          <BrowserTextField
            value={name}
            hint={BrowserMessages.nameHint}
            label={BrowserMessages.name}
            kind="name"
            viewKey="browser_bookmark_name"
            onChanged={(text) => draft.changeName(text)}
            onSubmitted={() => address.current?.querySelector('input')?.focus()}
          />
        </div>
        <div ref={address} className={styles.field}>
          <AccentFieldLabel text={BrowserMessages.address} />
          <BrowserTextField
            value={url}
            hint={BrowserMessages.addressHint}
            kind="address"
            hasError={hasAddressError}
            autoFocus={!options.initial && !options.initialUrl}
            viewKey="browser_bookmark_url"
            onChanged={(text) => draft.changeUrl(text)}
            onSubmitted={() => void save()}
          />
        </div>
        {preview && <BookmarkPreview {...preview} />}
        <GlassButton
          label={BrowserMessages.save}
          expand
          viewKey="browser_bookmark_save"
          onPressed={isSaving ? undefined : () => void save()}
        />
      </div>
    </KeepsText>
  );
}
