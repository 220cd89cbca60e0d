/** Ctrl+P, which would print what the page looks like: the handler prints what it is about. */
export const printKey = {
  subscribe(handler: () => void): () => void {
    const handleKey = (event: KeyboardEvent) => {
      const isWanted = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'p';
      if (!isWanted || event.shiftKey || event.altKey) return;
      event.preventDefault();
      if (!event.repeat) handler();
    };
    window.addEventListener('keydown', handleKey);
    return () => window.removeEventListener('keydown', handleKey);
  },
};
