import { endEditing } from './endEditing';

const pauseMs = 1000;
let lastPress: number | undefined;

/** One gate for the whole application: a press accepted in one place blocks all others for a second. */
export const pressDebounce = {
  onPress(action: () => void) {
    const now = performance.now();
    if (lastPress !== undefined && now - lastPress <= pauseMs) return;
    lastPress = now;
    endEditing();
    action();
  },
};
