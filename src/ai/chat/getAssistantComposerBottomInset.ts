/** The room below the composer. */
export const getAssistantComposerBottomInset = (bottomInset: number, isKeyboardOpen = false) =>
  isKeyboardOpen ? 16 : Math.max(bottomInset, 34);
