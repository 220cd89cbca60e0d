/** How new goods get their barcodes. */
export const BarcodeMode = { rule: '0', sequence: '1' } as const;
