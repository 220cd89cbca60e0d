import { afterEditing } from './endEditing';

const pauseMs = 1000;
let lastPress: number | undefined;

/** One gate for the whole application: a press accepted in one place blocks all others for a second. */
export const pressDebounce = {
  /** The action reads the page's state when it runs: what was typed last is in it then. */
  onPress(action: () => void) {
    const now = performance.now();
    if (lastPress !== undefined && now - lastPress <= pauseMs) return;
    lastPress = now;
    afterEditing(action);
  },
};
