/** Every scroll view and list spreads these; on iOS a tap on the status bar scrolls to the top. */
export const scrollDefaults: { scrollsToTop?: boolean } = {};
