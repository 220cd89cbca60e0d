let handlers: (() => boolean)[] = [];

function handleKey(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  for (const handler of handlers) {
    if (!handler()) continue;
    event.preventDefault();
    return;
  }
}

/** The Escape key is the browser's back button. */
export const backPress = {
  subscribe(handler: () => boolean): () => void {
    if (!handlers.length) window.addEventListener('keydown', handleKey);
    const entry = () => handler();
    handlers = [entry, ...handlers];
    return () => {
      handlers = handlers.filter((other) => other !== entry);
      if (!handlers.length) window.removeEventListener('keydown', handleKey);
    };
  },
};
