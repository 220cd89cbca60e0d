import { addListener, initial, setItems } from 'expo-quick-actions';

interface QuickAction {
  type: string;
  title: string;
}

/** What a long press on the application's icon offers. */
export const quickActions = {
  offer(actions: QuickAction[]): Promise<void> {
    return setItems(actions.map(({ type, title }) => ({ id: type, title })));
  },

  /** Tells what was chosen, also when that has started the application. */
  subscribe(listener: (type: string) => void): () => void {
    if (initial) listener(initial.id);
    const subscription = addListener(({ id }) => listener(id));
    return () => subscription.remove();
  },
};
