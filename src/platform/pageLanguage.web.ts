/** Browsers choose the shapes of Chinese characters by it, and offer no needless translation. */
export function setPageLanguage(code: string) {
  if (typeof document !== 'undefined') document.documentElement.lang = code;
}
