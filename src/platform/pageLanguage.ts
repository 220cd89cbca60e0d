/** Only a web page names its language. */
export function setPageLanguage(_code: string) {}
