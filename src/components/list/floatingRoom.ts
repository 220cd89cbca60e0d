/**
 * So far from the right edge of a page reach the buttons that float over its list. What can be pressed or
 * has to be read in a row ends before: whoever scrolls never has to look below them.
 */
export const FLOATING_ROOM = 80;
