import { loadInBackground } from '../../core/loading/loadAgain';
/** A scanner that has just come onto the network belongs to the shop. */
export async function bindNewScanner(code: string) {
  const { cloudScanners } = await import('../cloud/cloudScanners');
  await cloudScanners.store.bindPrinter(code);
  await loadInBackground(() => cloudScanners.store.reload());
}
