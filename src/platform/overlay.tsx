import { type ReactNode, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { doubleTap } from './doubleTap';
import { WindowOverlay } from './windowOverlay';

interface Layer {
  id: number;
  element: ReactNode;
  isOnTop: boolean;
}

export interface OverlayHandle {
  update(element: ReactNode): void;
  destroy(): void;
}

let layers: Layer[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

const covering = (all: Layer[]) => all.filter(({ isOnTop }) => !isOnTop).length;

function change(next: Layer[]) {
  if (covering(next) !== covering(layers)) doubleTap.noteNews();
  layers = [...next.filter((layer) => !layer.isOnTop), ...next.filter((layer) => layer.isOnTop)];
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Shows elements above everything else; `isOnTop` keeps one above those that come later. */
export const overlay = {
  create(element: ReactNode, { isOnTop = false } = {}): OverlayHandle {
    lastId += 1;
    const id = lastId;
    change([...layers, { id, element, isOnTop }]);
    return {
      update: (next) =>
        change(layers.map((layer) => (layer.id === id ? { ...layer, element: next } : layer))),
      destroy: () => change(layers.filter((layer) => layer.id !== id)),
    };
  },
};

const isModalOpen = () => covering(layers) > 0;

/** Whether something stands there that wants an answer. */
export const useHasDialog = () => useSyncExternalStore(subscribe, isModalOpen, isModalOpen);

/** Stands once in the root component, after the screens and inside the theme and safe area. */
export function OverlayHost() {
  const shown = useSyncExternalStore(
    subscribe,
    () => layers,
    () => layers,
  );
  if (!shown.length) return null;
  // While only a passing word stands there, a screen reader goes on reading the page.
  return (
    <WindowOverlay isModal={isModalOpen()}>
      {shown.map(({ id, element }) => (
        <View key={id} style={StyleSheet.absoluteFill} pointerEvents="box-none">
          {element}
        </View>
      ))}
    </WindowOverlay>
  );
}
