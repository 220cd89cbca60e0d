function isTextField(target: EventTarget | null): boolean {
  return target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
}

/** A browser doesn't tell about its keyboard: it counts as open while a text field has the focus. */
export const keyboard = {
  /** A button loses the focus too: Enter must not press it again behind a pop-up. */
  dismiss(): void {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  },
  subscribe(listener: (isOpen: boolean, height: number) => void): () => void {
    const handleFocus = (event: FocusEvent) => isTextField(event.target) && listener(true, 0);
    const handleBlur = (event: FocusEvent) =>
      isTextField(event.target) && !isTextField(event.relatedTarget) && listener(false, 0);
    document.addEventListener('focusin', handleFocus);
    document.addEventListener('focusout', handleBlur);
    return () => {
      document.removeEventListener('focusin', handleFocus);
      document.removeEventListener('focusout', handleBlur);
    };
  },
};
