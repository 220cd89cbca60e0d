import { isBusinessLoaded, loadBusinessStores } from './startSync';

/** One after the other: somebody is typing meanwhile. */
export async function fetchAhead() {
  if (isBusinessLoaded()) return;
  await loadBusinessStores();
  const { fetchLibrary } = await import('../db/openDatabase');
  await fetchLibrary();
  await import('./Starter');
  await import('../home/IndexScreen');
}
