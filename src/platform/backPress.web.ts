type Handler = (isEscape: boolean) => boolean;

let handlers: Handler[] = [];

function press(isEscape = false): boolean {
  return handlers.some((handler) => handler(isEscape));
}

const isFieldOfPage = (target: EventTarget | null) =>
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) &&
  !target.closest('[role=dialog]');

function handleKey(event: KeyboardEvent) {
  const { key, isComposing, target } = event;
  if (key !== 'Escape' || isComposing) return;
  // Who types on a page leaves the field by it, and the page by the next one.
  if (isFieldOfPage(target)) (target as HTMLElement).blur();
  else if (press(true)) event.preventDefault();
}

// The browser's Back button leaves the page unless its history has an entry for each step back.
let depth = 0;
let isMoving = false;
let isFromHistory = false;

/** The place of each step's entry in the tab's history, the first step's first. */
const places = (): number[] => history.state?.backPlaces ?? [];
const level = () => places().length;
/** Menus and dialogs lie over a page that has its entry; over the first one they need an entry of their own. */
const steps = () => depth || Number(handlers.length > 1);

/** A new entry drops those after it, so it is the last one and its place is known. */
function addEntry(known: number[]) {
  history.pushState(null, '');
  history.replaceState({ backPlaces: [...known, history.length - 1] }, '');
}

function followDepth() {
  if (isMoving || level() === steps()) return;
  if (level() > steps()) {
    isMoving = true;
    // Web pages inside the application leave entries of their own, which have to be passed too.
    const target = places()[steps()] - 1;
    history.pushState(history.state, '');
    history.go(target - (history.length - 1));
  }
  while (level() < steps()) addEntry(places());
}

function handleHistory() {
  const isUser = !isMoving;
  isMoving = false;
  if (isUser && level() < steps()) {
    isFromHistory = true;
    const isTaken = press();
    isFromHistory = false;
    // What stays over the first page, such as a question that has to be answered, keeps nobody from leaving.
    if (!depth) return isTaken ? undefined : history.back();
  }
  // A screen that stays, since a pop-up took the press or it asks first, gets its entry back.
  setTimeout(followDepth);
}

/**
 * The Escape key and the browser's Back are its back button. Text fields let no key pass: they are
 * asked before.
 */
export const backPress = {
  subscribe(handler: Handler): () => void {
    if (!handlers.length) {
      window.addEventListener('keydown', handleKey, true);
      window.addEventListener('popstate', handleHistory);
    }
    const entry: Handler = (isEscape) => handler(isEscape);
    handlers = [entry, ...handlers];
    followDepth();
    return () => {
      handlers = handlers.filter((other) => other !== entry);
      followDepth();
      if (handlers.length) return;
      window.removeEventListener('keydown', handleKey, true);
      window.removeEventListener('popstate', handleHistory);
    };
  },
  /** How many presses lead back to the first page. */
  setDepth(pages: number) {
    depth = pages;
    followDepth();
  },
};

/**
 * Whether a web page inside the application may have a step back. It doesn't tell; but when the
 * browser's Back has come as far as the application, the page had none left.
 */
export function mayFrameGoBack(): boolean {
  const own = places().at(-1);
  return !isFromHistory && own !== undefined && history.length - 1 > own;
}
