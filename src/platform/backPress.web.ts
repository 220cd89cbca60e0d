let handlers: (() => boolean)[] = [];

function press(): boolean {
  return handlers.some((handler) => handler());
}

/** While one types on a page, Escape is for the field: it must not close the page. */
const isInPage = (target: EventTarget | null) =>
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) &&
  !target.closest('[role=dialog]');

function handleKey(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || isInPage(event.target)) return;
  if (press()) event.preventDefault();
}

// The browser's Back button leaves the page unless its history has an entry for each step back.
let depth = 0;
let isMoving = false;
const level = (): number => history.state?.backLevel ?? 0;

function followDepth() {
  if (isMoving || level() === depth) return;
  if (level() > depth) {
    isMoving = true;
    history.go(depth - level());
  }
  while (level() < depth) history.pushState({ backLevel: level() + 1 }, '');
}

function handleHistory() {
  const isUser = !isMoving;
  isMoving = false;
  if (isUser && level() < depth) press();
  // A screen that stays, since a pop-up took the press or it asks first, gets its entry back.
  setTimeout(followDepth);
}

/**
 * The Escape key and the browser's Back are its back button. Text fields let no key pass: they are
 * asked before.
 */
export const backPress = {
  subscribe(handler: () => boolean): () => void {
    if (!handlers.length) window.addEventListener('keydown', handleKey, true);
    const entry = () => handler();
    handlers = [entry, ...handlers];
    return () => {
      handlers = handlers.filter((other) => other !== entry);
      if (!handlers.length) window.removeEventListener('keydown', handleKey, true);
    };
  },
  /** How many presses lead back to the first page. */
  setDepth(steps: number) {
    window.addEventListener('popstate', handleHistory);
    depth = steps;
    followDepth();
  },
};
