import { widthInLetters } from '../../core/texts/widthInLetters';
import { type OverlayHandle, overlay } from '../../platform/overlay';
import { FADE_MS, ToastContainer, type ToastType } from './ToastContainer';

interface ToastOptions {
  type: ToastType;
  text?: string;
  seconds?: number;
  mask?: boolean;
  isAtTop?: boolean;
  onHidden?: () => void;
}

interface ShownToast extends ToastOptions {
  layer: OverlayHandle;
  timer?: ReturnType<typeof setTimeout>;
}

const LEAST_SECONDS = 2;
const LETTERS_READ_IN_A_SECOND = 13;

/** Nobody reads a long word in the time of a short one, and many a one has yet to notice it. */
const readingSeconds = (text = '') =>
  Math.max(LEAST_SECONDS, widthInLetters(text) / LETTERS_READ_IN_A_SECOND);

let current: ShownToast | undefined;
let endMention = () => {};

function draw({ type, text, mask, isAtTop }: ToastOptions, isLeaving = false) {
  return (
    <ToastContainer type={type} mask={mask} isAtTop={isAtTop} isLeaving={isLeaving}>
      {text}
    </ToastContainer>
  );
}

/** There is one toast at a time: a new one takes the place of the last. */
function open(options: ToastOptions): ShownToast {
  const { type, text, seconds = readingSeconds(text), mask = type === 'loading' } = options;
  const replaced = current;
  // A toast that blocks the screen stays beneath alerts that open later; others are above all.
  const layer = overlay.create(draw({ ...options, mask }), { isOnTop: !mask });
  const toast: ShownToast = { ...options, mask, layer };
  if (type !== 'loading') toast.timer = setTimeout(() => close(toast), seconds * 1000);
  current = toast;
  if (replaced) remove(replaced);
  return toast;
}

function remove(toast: ShownToast) {
  clearTimeout(toast.timer);
  toast.layer.destroy();
  toast.onHidden?.();
}

async function close(toast: ShownToast) {
  if (current !== toast) return;
  current = undefined;
  clearTimeout(toast.timer);
  // What a spinner has kept from being pressed can be pressed at once.
  if (!toast.mask) {
    toast.layer.update(draw(toast, true));
    await new Promise((resolve) => setTimeout(resolve, FADE_MS));
  }
  remove(toast);
}

export const Toast = {
  show(text: string, seconds?: number): void {
    open({ type: 'text', text, seconds });
  },

  /** Says something beside what may be going on: a spinner stays, and blocks the screen as before. */
  mention(text: string): void {
    if (current?.type !== 'loading') {
      Toast.show(text);
      return;
    }
    endMention();
    // What is asked meanwhile lies over the spinner, and would hide a word on it.
    const layer = overlay.create(draw({ type: 'text', text, isAtTop: true }), { isOnTop: true });
    const timer = setTimeout(() => endMention(), readingSeconds(text) * 1000);
    endMention = () => {
      clearTimeout(timer);
      layer.destroy();
    };
  },

  /** Over the page's title, where what it speaks of stays to be seen. */
  showAtTop(text: string, seconds?: number): void {
    open({ type: 'text', text, seconds, isAtTop: true });
  },

  /** Stays until it is dismissed or replaced, and blocks touches on the screen. */
  loading(text?: string): void {
    if (current?.type !== 'loading') {
      open({ type: 'loading', text });
      return;
    }
    // Taken over as a toast of its own: the handle of another caller's spinner must not end it.
    const { layer, mask, onHidden } = current;
    current = { type: 'loading', text, mask, layer };
    layer.update(draw(current));
    onHidden?.();
  },

  success(text: string, seconds?: number, mask?: boolean, onHidden?: () => void): void {
    open({ type: 'success', text, seconds, mask, onHidden });
  },

  fail(text: string): void {
    open({ type: 'fail', text });
  },

  /** Runs the callback once nothing is shown any more. */
  dismiss(callback?: () => void): void {
    const closed = current ? close(current) : Promise.resolve();
    closed.then(callback);
  },

  /** Ends the spinner. A message that has taken its place meanwhile stays to be read. */
  endLoading(): void {
    if (current?.type === 'loading') close(current);
  },

  innerShow(
    text: string | undefined,
    seconds: number | undefined,
    mask: boolean | undefined,
    type: ToastType,
    onHidden?: () => void,
  ): { destroy: () => void } {
    const toast = open({ type, text, seconds, mask, onHidden });
    return { destroy: () => void close(toast) };
  },
};
