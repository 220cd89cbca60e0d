/** On a phone a press leaves the field its focus, so that nothing happens between its beginning and its end. */
export const afterPress = (work: () => void) => work();
