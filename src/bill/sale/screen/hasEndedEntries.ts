import type { SaleEditor } from './SaleEditor';

/** Waits for what is being changed on the lines. Gives false when it was refused just now. */
export const hasEndedEntries = ({ lineEntries }: Pick<SaleEditor, 'lineEntries'>) =>
  lineEntries.settle().then(
    () => true,
    () => false,
  );
