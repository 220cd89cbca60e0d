/** The gap that scroll views keep between the focused field and the keyboard, with room for its toolbar. */
export const KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET = 64;
