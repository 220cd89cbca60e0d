import { addListener, initial, setItems } from 'expo-quick-actions';

interface QuickAction {
  type: string;
  title: string;
}

/** What a long press on the application's icon offers. */
export const quickActions = {
  async offer(actions: QuickAction[]) {
    const items = actions.map(({ type, title }) => ({ id: type, title }));
    // Not every phone's home screen shows any.
    await setItems(items).catch(() => undefined);
  },

  /** Tells what was chosen, also when that has started the application. */
  subscribe(listener: (type: string) => void): () => void {
    if (initial) listener(initial.id);
    const subscription = addListener(({ id }) => listener(id));
    return () => subscription.remove();
  },
};
