/** Shop data as it may stand in a page. */
export const escaped = (text: unknown) =>
  String(text ?? '').replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

/** A name or a text of the shop's own: it stays as it was typed, whatever language the page is in. */
export const typed = (text: unknown) => `<bdi>${escaped(text)}</bdi>`;
