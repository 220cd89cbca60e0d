import { randomUUID } from 'node:crypto';

/** Shop data as it may stand in a page. */
export const escaped = (text: unknown) =>
  String(text ?? '').replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

/** A name or a text of the shop's own: it stays as it was typed, whatever language the page is in. */
export const typed = (text: unknown) => `<bdi>${escaped(text)}</bdi>`;

/** Stands in a page for the number that its answer alone names, and never leaves the server. */
const NONCE = randomUUID();

/** A script that the page itself brings. Nothing else in it runs, whoever has typed it. */
export const script = (code: string) => `<script nonce="${NONCE}">${code}</script>`;

export const withNonce = (page: string, nonce: string) => page.replaceAll(NONCE, nonce);

/** Buttons and choices say what they do: nothing in a page's text may. */
export const CONTROLS = script(`
addEventListener('click', ({ target }) => {
  if (target.matches('[data-back]')) history.back();
  const { eventName } = target.dataset;
  const page = window.ReactNativeWebView || window.parent;
  if (eventName) page.postMessage(JSON.stringify({ eventName }), '*');
});
addEventListener('change', ({ target }) => {
  if (target.matches('[data-sends]')) target.form.submit();
});
`);
