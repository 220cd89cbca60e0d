import { createContext, useContext } from 'react';
import type { AssistantStore } from './AssistantStore';

export const AssistantContext = createContext<{ store?: AssistantStore }>({});

/** The store of the window around a view. */
export function useAssistantStore() {
  const { store } = useContext(AssistantContext);
  if (!store) throw new Error('useAssistantStore 不能单独使用,需要配合 AssistantContext 一起使用');
  return store;
}
