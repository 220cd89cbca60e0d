const LONGEST_GAP_MS = 100;
const SHORTEST_CODE = 4;

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** A scanner at a computer types its code like a keyboard, only faster, and ends it with Enter. */
export const terminalScanner = {
  subscribe(listener: (code: string) => void) {
    let typed = '';
    let lastTime = 0;

    function handleKey(event: KeyboardEvent) {
      if (isTextField(event.target) || event.ctrlKey || event.metaKey || event.altKey) return;
      if (event.timeStamp - lastTime > LONGEST_GAP_MS) typed = '';
      lastTime = event.timeStamp;
      if (event.key.length === 1) typed += event.key;
      if (event.key !== 'Enter' || typed.length < SHORTEST_CODE) return;
      const code = typed;
      typed = '';
      // The button that was pressed last still has the focus: Enter would press it again.
      event.preventDefault();
      event.stopPropagation();
      listener(code);
    }

    window.addEventListener('keydown', handleKey, true);
    return () => window.removeEventListener('keydown', handleKey, true);
  },
};
