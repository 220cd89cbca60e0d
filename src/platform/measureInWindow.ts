import type { View } from 'react-native';

export interface WindowFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Where a view lies in the window; nothing when it isn't drawn. */
export function measureInWindow(view: View | null): Promise<WindowFrame | undefined> {
  return new Promise((resolve) => {
    if (!view) return resolve(undefined);
    view.measureInWindow((x, y, width, height) => {
      resolve(width || height ? { x, y, width, height } : undefined);
    });
  });
}
