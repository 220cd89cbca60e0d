import { createContext, useContext } from 'react';
import { type LayoutChangeEvent, useWindowDimensions, type View } from 'react-native';

/** The size of the pane that a view stands in. */
export interface MeasuredLayout {
  width: number;
  height: number;
  /** How far from the window's left edge it begins. */
  left?: number;
  headerHost?: string;
  concurrentTaskKey?: string;
  paneViewport?: DuoPaneViewport;
}

/** Holds nothing outside a pane. */
export const DuoMeasuredLayoutContext = createContext<MeasuredLayout | undefined>(undefined);

/** The pane's layout, or the window's size where no pane is. */
export function useLayout(): MeasuredLayout {
  const window = useWindowDimensions();
  return useContext(DuoMeasuredLayoutContext) ?? window;
}

type DuoPaneViewport = ReturnType<typeof createDuoPaneViewport>;

/** Tells views inside a pane when the pane has moved or changed its size. */
export function createDuoPaneViewport() {
  let revision = 0;
  let signature: string | undefined;
  let frame = '';
  const ref: { current: View | null } = { current: null };
  const listeners = new Set<() => void>();

  function change() {
    revision += 1;
    for (const listener of listeners) listener();
  }

  return {
    ref,
    setNode(view: View | null) {
      ref.current = view;
    },
    configure(next: string) {
      if (next === signature) return;
      signature = next;
      // The pane's host calls this while it renders, when no other view may change.
      queueMicrotask(change);
    },
    onLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
      const next = [layout.x, layout.y, layout.width, layout.height].join();
      if (next === frame) return;
      frame = next;
      change();
    },
    getRevision: () => revision,
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}
