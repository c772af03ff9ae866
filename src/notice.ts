import styles from './notice.module.css';

export interface Notice {
  readonly title: string;
  readonly message: string;
  readonly action?: { readonly label: string; readonly onPressed: () => void };
}

let isLastShown = false;

/** What goes wrong after it, such as code that can't be loaded any more, only follows from it. */
export function showLastNotice(notice: Notice): void {
  showNotice(notice);
  isLastShown = true;
}

/**
 * Takes the app's place for good and says why it can't go on. Nothing of the app stays behind it: it may have shown a
 * recovery phrase.
 */
export function showNotice({ title, message, action }: Notice): void {
  if (isLastShown) {
    return;
  }
  const view = element('section', styles.notice);
  view.role = 'alert';
  view.dataset.key = 'notice';
  const logo = element('img', styles.logo);
  logo.src = '/icons/app_logo.svg';
  logo.alt = '';
  view.append(logo, element('h1', styles.title, title), element('p', styles.message, message));
  if (action) {
    const button = element('button', styles.action, action.label);
    button.addEventListener('click', action.onPressed);
    view.append(button);
  }
  document.body.replaceChildren(view);
  view.querySelector('button')?.focus();
}

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className = '', text = '') {
  const made = document.createElement(tag);
  made.className = className;
  made.textContent = text;
  return made;
}
