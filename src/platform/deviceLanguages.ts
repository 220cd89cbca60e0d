/** What the device's owner reads, the best first, such as "zh-Hant-TW" or "en-GB". */
export const deviceLanguages = (): readonly string[] => [
  Intl.DateTimeFormat().resolvedOptions().locale,
];
