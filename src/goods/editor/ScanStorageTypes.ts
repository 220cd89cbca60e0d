/** From where goods are put into stock. */
export const StorageType = {
  SCAN: 'scan',
  AI: 'ai',
  UPSTREAM: 'upstream',
} as const;

export type StorageType = (typeof StorageType)[keyof typeof StorageType];

/** Why a style can't be stored as it is; the server calls them by these names too. */
export const IConflictSPUErrorType = {
  /** Other goods of the shop carry one of its barcodes. */
  BARCODE_REPEAT: 'BARCODE_REPEAT',
  /** Two styles on the same list have its code. */
  BILL_DRES_CODE_REPEAT: 'BILL_DRES_CODE_REPEAT',
  /** Goods that the shop has already have its code. */
  DRES_CODE_REPEAT: 'DRES_CODE_REPEAT',
  DRES_CODE_HAS_CHINESE: 'DRES_CODE_HAS_CHINESE',
  /** The shop's goods are disabled. */
  SPU_INVALID: 'SPU_INVALID',
  /** The code belongs to goods of a chain. */
  BIND_CHAIN_SPU: 'BIND_CHAIN_SPU',
} as const;

export type ConflictType = (typeof IConflictSPUErrorType)[keyof typeof IConflictSPUErrorType];

/** Properties of a style that goods put into stock take over from the editor. */
export const extraPropsKeys = [
  'classId',
  'brandId',
  'season',
  'unit',
  'styleId',
  'gradeId',
  'safetyCatId',
  'inspecterId',
  'originId',
  'execStdId',
  'liningId',
] as const;
export const spuProps = ['inmaterial', 'ingredients'] as const;
